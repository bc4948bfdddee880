import { expect, type Page } from '@playwright/test';
import type { Device } from '../simulator/world';
import { answer, begin, field, isolatedWorld, press, project, step, test } from './road';

/** Answers a question that says what the change does to the link. */
const agree = async (page: Page, effect: string, answer: string) => {
  const question = page.getByRole('alertdialog').filter({ hasText: effect });
  await question.getByRole('button', { name: answer, exact: true }).click();
};

test.describe('the bridges of a quarry', () => {
  const sim = isolatedWorld({ site: 'bridges', forEach: true });
  const named = (name: string) => sim.world.devices.find(({ hostName }) => hostName === name) as Device;

  const openQuarry = async (page: Page) => {
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Quarry camera link').click();
    await expect(page.getByRole('button', { name: /^Names/ })).toBeVisible();
  };

  test('one of them is named, tuned and restarted', async ({ browser }) => {
    test.slow();
    const page = await browser.newPage({ baseURL: sim.url });
    const [head, crane] = ['Gatehouse', 'Crane'].map(named) as [Device, Device];
    await openQuarry(page);
    await step(page, 'only looks at a bridge of another project', async () => {
      await press(page, /^Gatehouse/);
      await press(page, /^Old mill/);
      await expect(page.getByText('This bridge belongs to another project, Old mill.', { exact: false })).toBeVisible();
      await expect(page.getByRole('button', { name: /Restart|Address|Where the bridge stands/ })).toHaveCount(0);
      await press(page, 'Back');
    });
    await step(page, 'opens the end at the cameras', async () => {
      await press(page, /^Crane/);
      await expect(page.getByText('Camera end')).toBeVisible();
      await expect(page.getByRole('button', { name: /^Distance.*1 km/ })).toBeVisible();
    });
    await step(page, 'says where it stands', async () => {
      await press(page, 'Where the bridge stands');
      await page.getByRole('dialog').getByRole('textbox').fill('North crane');
      await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
      await expect(page.getByRole('heading', { name: 'North crane' })).toBeVisible();
      expect(crane.hostName).toBe('North crane');
    });
    await step(page, 'is told where the channel is set', async () => {
      await press(page, /^Channel (?!width)/);
      await expect(page.getByText('The recorder end sets this', { exact: false })).toBeVisible();
    });
    await step(page, 'mistypes its address', async () => {
      await press(page, /^Address/);
      await field(page, 'IP address').fill('192.168.61.20');
      await expect(field(page, 'Gateway')).toHaveValue('192.168.61.1');
      await field(page, 'Gateway').fill('192.168.60.1');
      await press(page, 'Save');
      await expect(page.getByText('The gateway must lie in the same network', { exact: false })).toBeVisible();
      await press(page, 'Back');
      await answer(page, 'Leave');
    });
    await step(page, 'looks at its distance while its power is saved', async () => {
      let goOn = () => {};
      const pause = new Promise<void>((resolve) => {
        goOn = resolve;
      });
      await page.route(/./, async (route) => {
        if (route.request().postData()?.includes('devConfig.set')) await pause;
        await route.continue();
      });
      await press(page, /^Transmit power/);
      await page.getByText('Low', { exact: true }).click();
      await press(page, 'Save');
      await agree(page, 'The link breaks off', 'Save');
      await press(page, 'Back');
      await press(page, /^Distance/);
      const distance = page.getByRole('heading', { name: 'Distance', exact: true });
      await expect(distance).toBeVisible();
      goOn();
      await expect(page.getByText('Saved', { exact: true })).toBeVisible();
      await page.unroute(/./);
      // The form that was opened meanwhile stays.
      await expect(distance).toBeVisible();
      await press(page, 'Back');
    });
    await step(page, 'restarts it', async () => {
      await press(page, 'Restart');
      await agree(page, 'Its link breaks off', 'Restart');
      await expect(page.getByText('The bridge restarts.')).toBeVisible();
    });
    await step(page, 'widens the channel at the other end', async () => {
      await press(page, /^Gatehouse/);
      await press(page, /^Channel width/);
      await page.getByRole('radio', { name: '80 MHz' }).click();
      await press(page, /^Country/);
      const countries = page.getByRole('dialog', { name: 'Country' });
      await countries.getByText('Germany').click();
      await countries.getByRole('button', { name: 'OK' }).click();
      await expect(countries).toBeHidden();
      await press(page, 'Save');
      await agree(page, 'All links of the project break off', 'Save');
    });
    await step(page, 'is back at all bridges', async () => {
      await expect(page.getByRole('button', { name: /^Names/ })).toBeVisible();
      expect(head.radios[1]?.bandwidth).toBe(80);
      expect(head.documents.country_code.radioList[0].country).toBe('DE');
    });
    await step(page, 'gives the one that was away their country, too', async () => {
      // It is back by now.
      crane.awayUntil = 0;
      crane.documents.country_code = { radioList: [] };
      await press(page, /^Gatehouse/);
      await expect(page.getByRole('button', { name: 'Rename the link' })).toBeVisible();
      await press(page, /^Gatehouse/);
      await press(page, /^Country/);
      await press(page, /^Country/);
      await page.getByRole('dialog', { name: 'Country' }).getByRole('button', { name: 'OK' }).click();
      await press(page, 'Save');
      await agree(page, 'All links of the project break off', 'Save');
      await expect(page.getByRole('button', { name: /^Names/ })).toBeVisible();
      expect(crane.documents.country_code.radioList[0]?.country).toBe('DE');
    });
  });

  test('all get names, a Wi-Fi and a password', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const bridges = ['Gatehouse', 'Crane'].map(named);
    await openQuarry(page);
    await step(page, 'names two of them', async () => {
      await press(page, /^Names/);
      await field(page, /6E10/).fill('Gate');
      await field(page, /6E24/).fill('Tower');
      await press(page, 'Save');
      await expect(page.getByText('The bridges have their new names.')).toBeVisible();
      expect(bridges.map(({ hostName }) => hostName)).toEqual(['Gate', 'Tower']);
    });
    await step(page, 'renames and hides their Wi-Fi', async () => {
      await press(page, /^Wi-Fi for managing/);
      await field(page, 'Name').clear();
      await field(page, 'Name').pressSequentially('Quarry gate ');
      await page.getByRole('switch', { name: 'Hide the name' }).click();
      await expect(page.getByText('Phones on this Wi-\u2060Fi have to join it again.')).toBeVisible();
      await press(page, 'Save');
      await expect(page.getByText('Saved')).toBeVisible();
      const [shared] = sim.world.lans.find(({ id }) => id === 'quarry')?.documents.wireless.ssidList ?? [];
      expect(shared).toMatchObject({ ssidName: 'Quarry gate', ishidden: 'true' });
    });
    await step(page, 'gives them another password', async () => {
      await press(page, /^Password/);
      await field(page, 'New password for all bridges').fill('short');
      await press(page, 'Save');
      await expect(page.getByRole('alert')).toBeVisible();
      await field(page, 'New password for all bridges').fill('Quarry-Gate-7');
      await press(page, 'Save');
      await expect(page.getByText('The bridges that answer have their new password.')).toBeVisible();
      expect(bridges.map(({ password }) => password)).toEqual(['Quarry-Gate-7', 'Quarry-Gate-7']);
    });
    await step(page, 'goes on without signing in again', async () => {
      await press(page, /^Gate/);
      await expect(page.getByText('Wi-Fi between the bridges')).toBeVisible();
    });
  });
});
