import { expect, type Page } from '@playwright/test';
import { answer, begin, isolatedWorld, openTool, press, project, step, test } from './road';

test.describe('what a scene consists of', () => {
  const sim = isolatedWorld();

  test('a shop within the office gets its own network, television and share of the line', async ({ browser }) => {
    const page: Page = await browser.newPage({ baseURL: sim.url });
    const port = (name: string) => page.getByRole('checkbox', { name: new RegExp(`^${name}(,|$)`) });
    const field = (name: string) => page.getByRole('textbox', { name, exact: true });
    /** The changes stay if the user cancels the question. */
    const pressBackAndStay = async () => {
      await press(page, 'Back');
      await answer(page, 'Cancel');
    };
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await press(page, /^Manage through the cloud/);
    await openTool(page, 'Earlier project page');
    await page.getByRole('tab', { name: /^Scene/ }).click();
    await press(page, /^Set up now/);

    await step(page, 'the visitors get a new password, and not one that is too short', async () => {
      await press(page, /^MapleStreet-Visitors/);
      await field('Password').fill('short');
      await press(page, 'Done');
      await expect(page.getByText(/^A Wi-\u2060Fi password has/)).toBeVisible();
      await field('Password').fill('Welcome-27');
      await press(page, 'Done');
      await press(page, 'Next');
    });
    await step(page, 'they are slowed down, and then not after all', async () => {
      for (const _ of ['limited', 'free']) {
        await press(page, 'Back');
        await press(page, /^MapleStreet-Visitors/);
        await page.getByRole('switch', { name: 'Limit the speed' }).click();
        await press(page, 'Done');
        await press(page, 'Next');
      }
    });
    await step(page, 'the tills get a port of the switch', async () => {
      await press(page, /^Add/);
      await field('What it is for').fill('Tills');
      await press(page, 'Done');
      await expect(page.getByText('Choose at least one port.')).toBeVisible();
      // An access point is connected to the second port.
      await expect(page.getByRole('img', { name: /^2,/ }).or(port('2'))).toBeDisabled();
      await port('5').click();
      await expect(page.getByText('1 port chosen')).toBeVisible();
      await press(page, 'Done');
      await expect(page.getByRole('button', { name: /^Tills/ })).toContainText('192.168.20.1');
    });
    await step(page, 'the office takes it over', async () => {
      await press(page, /^Office/);
      await page.getByRole('switch', { name: 'Office' }).click();
      await port('5').click();
      await expect(page.getByText(/It moves to this one/)).toBeVisible();
      await press(page, 'Got it');
      await press(page, 'Done');
      await press(page, /^Tills/);
      await expect(page.getByText('0 ports chosen')).toBeVisible();
      await port('6').click();
      await press(page, 'Done');
      await press(page, 'Next');
    });
    await step(page, 'television comes in at the gateway', async () => {
      await press(page, /^IPTV/);
      await page.getByRole('switch').click();
      await press(page, 'Done');
      await expect(page.getByText("Choose the port of the provider's modem.")).toBeVisible();
      await port('LAN2').click();
      await press(page, /^Access points with a box/);
      await page.getByRole('checkbox', { name: /Reception/ }).click();
      await pressBackAndStay();
      await press(page, 'OK');
      await pressBackAndStay();
      await press(page, 'Done');
      await expect(page.getByRole('button', { name: /^IPTV/ })).toContainText('On');
      // Nothing has changed, so nothing is asked.
      await press(page, /^IPTV/);
      await press(page, 'Back');
    });
    await step(page, 'the tills may not fill the line', async () => {
      await expect(page.getByRole('button', { name: /^Bandwidth control/ })).toContainText('Off');
      await press(page, /^Bandwidth control/);
      const isOn = page.getByRole('switch');
      if (!(await isOn.isChecked())) await isOn.click();
      await press(page, 'Limit a network');
      await page.getByRole('menuitem', { name: '[Cables] Tills' }).click();
      await field('Download').fill('20');
      await field('Upload').fill('');
      await press(page, 'OK');
      await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
      await field('Upload').fill('5');
      await press(page, 'OK');
      await expect(page.getByText('At most: 20 / 5 Mbps')).toBeVisible();
      await pressBackAndStay();
      await press(page, 'Done');
      await expect(page.getByRole('button', { name: /^Bandwidth control/ })).toContainText('On');
    });
    await step(page, 'the plan is given up only when the user says so', async () => {
      for (const _ of ['cables', 'Wi-Fi', 'leaving']) await press(page, 'Back');
      await answer(page, 'Cancel');
      await press(page, /^MapleStreet-Visitors/);
      await expect(field('Password')).toHaveValue('Welcome-27');
      await press(page, 'Back');
      await press(page, 'Back');
      await answer(page, 'Leave');
      await expect(page.getByRole('tab', { name: /^Scene/ })).toBeVisible();
    });
  });
});
