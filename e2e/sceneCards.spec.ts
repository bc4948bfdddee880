/*
 * Tries three extras of an office network: remote access to a recorder, the guest Wi-Fi, and the
 * division of addresses. Each test begins with a feature not in use or switched on, takes it
 * through its changes, and checks the page together with the simulated world. The first two come
 * in through the cloud by way of `openOffice`, while the third joins the office Wi-Fi and works on
 * site. Within a test the steps build on one another, down to the removal of what was set up.
 */
import { expect, type Page } from '@playwright/test';
import { answer, begin, field, isolatedWorld, openOnSite, openTool, phone, press, project, step, test } from './road';

test.describe('what a network offers beside its Wi-Fi', () => {
  const sim = isolatedWorld({ forEach: true });

  const openOffice = async (page: Page, programme: string) => {
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await page.getByRole('tab', { name: programme }).click();
  };

  test('a recorder is reached from afar', async ({ browser }) => {
    const recorder = sim.world.clients.find(({ lanId, online }) => lanId === 'office' && online);
    // Clipboard permissions belong to a browser context, so this test makes its own context
    // instead of asking the browser for a page directly.
    const context = await browser.newContext({ baseURL: sim.url, permissions: ['clipboard-read', 'clipboard-write'] });
    const page = await context.newPage();
    await openOffice(page, 'Remote access');
    await step(page, 'says where it is', async () => {
      await press(page, 'Set it up');
      await press(page, 'Save');
      // Saving the untouched form must be refused with two alerts. Once name and address are
      // filled in, the same button works.
      await expect(page.getByRole('alert')).toHaveCount(2);
      await field(page, 'Name').fill('Recorder');
      await field(page, 'Its address in the network').fill(recorder?.ip ?? '');
      await press(page, 'Save');
      // Port 80 was never typed, so the form has to supply it.
      await expect(page.getByText(`${recorder?.ip}:80`)).toBeVisible();
    });
    const way = page.getByRole('switch', { name: 'Recorder' });
    await step(page, 'opens the way to it', async () => {
      await way.click();
      await expect(page.getByText(/^Open until/)).toBeVisible({ timeout: 20000 });
      await press(page, 'On a PC');
      // Picks the dialog by its text, so that the button pressed belongs to this explanation and
      // not to another dialog.
      const explained = page.getByRole('alertdialog').filter({ hasText: 'in the browser of any computer' });
      await explained.getByRole('button', { name: 'Got it' }).click();
    });
    await step(page, 'closes it again', async () => {
      await way.click();
      await expect(page.getByText('Closed')).toBeVisible();
      // Looks only at tunnels that have a remote host. The list must have exactly one entry, so a
      // second tunnel left behind would fail here as well as one still open.
      expect(sim.world.tunnels.filter(({ remoteHost }) => remoteHost)).toMatchObject([{ closed: true }]);
    });
    await step(page, 'deletes it, and nothing is left', async () => {
      await press(page, 'More: Recorder');
      await page.getByRole('menuitem', { name: 'Delete this device' }).click();
      await expect(page.getByText('Not in use yet')).toBeVisible();
    });
  });

  test('guests have no Wi-Fi any more', async ({ browser }) => {
    const ssids = () => sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless.ssidList;
    const page = await browser.newPage({ baseURL: sim.url });
    await openOffice(page, 'Guest Wi-Fi');
    const isOn = page.getByRole('switch', { name: 'Guest Wi-Fi' });
    await step(page, 'looks at the hours for the Internet', async () => {
      await expect(isOn).toBeChecked();
      await openTool(page, 'Access rules');
      await press(page, /Emma/);
      await expect(page.getByText('No times yet')).toBeVisible();
      await press(page, 'Back');
      // Two steps back, from Emma's page and from the access rules, must end on the guest Wi-Fi
      // tab with its switch unchanged.
      await press(page, 'Back');
      await expect(isOn).toBeChecked();
    });
    await step(page, 'thinks again', async () => {
      await isOn.click();
      // The click on the switch only asks. After Cancel both networks are still there, and only
      // the confirmed attempt in the next step brings the number from 2 to 1.
      await press(page, 'Cancel');
      await expect(isOn).toBeChecked();
      expect(ssids()).toHaveLength(2);
    });
    await step(page, 'switches it off', async () => {
      await isOn.click();
      await press(page, 'Switch off');
      await expect(page.getByText('The change works on all devices')).toBeVisible({ timeout: 60000 });
      expect(ssids()).toHaveLength(1);
      await press(page, 'Open the project');
      await expect(page.getByText('Not in use yet')).toBeVisible();
    });
    await step(page, 'sets one up again, and leaves before the devices have it', async () => {
      // Slow down the devices.
      const { clock } = sim.world;
      // Keeps the original function bound to its clock. The replacement calls this copy, as
      // calling `clock.after` there would call itself without end.
      const after = clock.after.bind(clock);
      // Work due after 100 ms now waits 1000 ms, which leaves time to go away while the devices
      // are still being set up.
      clock.after = (ms, work) => after(10 * ms, work);
      await press(page, 'Set it up');
      await page.getByPlaceholder('What people look for').fill('Maple guests');
      await press(page, 'Save');
      await expect(page.getByText('The devices are being set up')).toBeVisible();
      await press(page, 'Back');
      await project(page, 'Maple Street Office').click();
      await page.getByRole('button', { name: 'Manage through the cloud' }).click();
      await page.getByRole('tab', { name: 'Guest Wi-Fi' }).click();
      // The page was left and reached again from the list of projects, so the switch must be on
      // without the user having waited for the end.
      await expect(isOn).toBeChecked();
    });
  });

  test('the addresses are divided on site, and the user comes back to the right page', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
    await openOnSite(page, 'Maple Street Office');
    await page.getByRole('tab', { name: 'Addresses' }).click();
    await step(page, 'keeps the whole pool as one range', async () => {
      await press(page, 'Set it up');
      await press(page, 'OK');
      await page.getByText('given out', { exact: true }).click();
      await press(page, 'Save');
      await expect(page.getByText('Address ranges (1)')).toBeVisible();
    });
    await step(page, 'gives it another name', async () => {
      await press(page, /^MapleStreet/);
      await press(page, 'More');
      // The first item leads to the form with the name. The last step takes the same way to reach
      // Delete.
      await page.getByRole('menuitem').first().click();
      await field(page, 'Name').fill('Staff');
      await press(page, 'Back');
      // Cancel keeps the user in the form with Staff still typed, so Save can follow directly.
      await answer(page, 'Cancel');
      await press(page, 'Save');
      await expect(page.getByText('Managed on site')).toBeVisible();
      await expect(page.getByRole('button', { name: /^Staff/ })).toBeVisible();
    });
    await step(page, 'names two clients at once', async () => {
      await press(page, /^Staff/);
      await press(page, 'More');
      await page.getByRole('menuitem', { name: 'Name all' }).click();
      const names = page.getByRole('textbox', { name: /^Name/ });
      await names.first().fill('Till');
      await names.nth(1).fill('Bar');
      await press(page, 'Save');
      // Waits until the form has closed before the world is read, so that the names have had time
      // to be stored. The check after it ignores order and other aliases.
      await expect(names).toHaveCount(0);
      expect(Object.values(sim.world.documents.aliases ?? {})).toEqual(expect.arrayContaining(['Till', 'Bar']));
      await press(page, 'Back');
    });
    await step(page, 'deletes it, and does not come back to what is gone', async () => {
      await press(page, /^Staff/);
      await press(page, 'More');
      await page.getByRole('menuitem').first().click();
      await press(page, 'Delete');
      await expect(field(page, 'Name')).toBeHidden();
      // A single Back must lead to the project, passing over the page of the range that has just
      // been deleted.
      await press(page, 'Back');
      await expect(page.getByText('Managed on site')).toBeVisible();
      await expect(page.getByText('Not in use yet')).toBeVisible();
    });
  });
});
