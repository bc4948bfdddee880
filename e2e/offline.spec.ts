import { expect } from '@playwright/test';
import { begin, isolatedWorld, openOnSite, phone, press, project, restart, step, test } from './road';

test.describe('access points are off', () => {
  const sim = isolatedWorld();
  const change = (changes: object) =>
    Object.assign(sim.world.devices.find(({ hostName }) => hostName === 'Floor 1 room 101') ?? {}, changes);

  for (const edition of ['intl', 'default'] as const) {
    test(`${edition}: the reason is one press away`, async ({ browser }) => {
      // It has power, but its cable leads nowhere.
      change({ status: 'OFF', documents: { fault: ['B'] } });
      let page = await (await browser.newContext({ baseURL: sim.url })).newPage();
      await begin(page, edition, edition === 'intl' ? 'installer@example.com' : '19900000001', 'Network-2026');
      const ask = async () => {
        await project(page, 'Harbor View Hotel').click();
        await page.getByRole('button', { name: 'Manage through the cloud' }).click();
        await page.getByRole('button', { name: 'Find out why' }).click();
        await expect(page.getByRole('progressbar', { name: 'Searching for the missing devices' })).toBeVisible();
      };
      await step(page, 'asks why', ask);
      await step(page, 'closes the application meanwhile, and asks again', async () => {
        page = await restart(page);
        await ask();
      });
      await step(page, 'learns what is wrong with each', async () => {
        await expect(page.getByText('It gets no IP address')).toBeVisible({ timeout: 45000 });
        await expect(page.getByText('It was not found nearby')).toBeVisible();
        await expect(page.getByText('Floor 1 room 101', { exact: true })).toBeVisible();
      });
      await step(page, 'mends the cable, and searches again', async () => {
        change({ status: 'ON', documents: {} });
        await press(page, 'Search again');
        await expect(page.getByText('It was not found nearby')).toBeVisible({ timeout: 45000 });
        await expect(page.getByText('Floor 1 room 101', { exact: true })).toBeHidden();
      });
      await step(page, 'looks for further devices near by', async () => {
        await page.getByRole('button', { name: /^Devices nearby/ }).click();
        await expect(page.getByRole('progressbar', { name: 'Searching for devices nearby' })).toBeVisible();
        await expect(page.getByRole('button', { name: 'Search again' })).toBeVisible({ timeout: 45000 });
      });
    });
  }
});

test.describe('on site, without Internet', () => {
  const sim = isolatedWorld();

  test('a broken access point is replaced, and the line is looked into', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await expect(project(page, 'Maple Street Office')).toBeVisible();
    const broken = sim.world.devices.find(({ hostName }) => hostName === 'Meeting room');
    Object.assign(broken ?? {}, { status: 'OFF' });
    for (const lan of sim.world.lans) lan.internet = false;
    await page.context().route(/^https?:\/\/[^/]+\/(cloud|pages)/, (call) => call.abort());
    await phone(page, 'cellular', { on: false });
    await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
    await expect(page.getByText('No Internet')).toBeVisible({ timeout: 15000 });
    // The large choice, with a word beneath it.
    await openOnSite(page, 'Maple Street Office', /^Manage on site .+/);

    await step(page, 'removes the broken one, which then is no longer missing', async () => {
      await press(page, 'Find out why');
      await press(page, /^Meeting room/);
      await press(page, 'Remove from project');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click();
      await expect(page.getByRole('heading', { name: 'Every device is online' })).toBeVisible({ timeout: 45000 });
      await expect(page.getByRole('img', { name: 'Access points 2 of 2 online' })).toBeVisible();
    });
    await step(page, 'takes in the new one', async () => {
      await press(page, /^Devices nearby/);
      await press(page, 'Add to this project');
      await expect(page.getByRole('heading', { name: 'Devices outside this project' })).toBeVisible();
      await press(page, 'Add to this project');
      await press(page, 'Add');
      await expect(page.getByText('Added to this project')).toBeVisible({ timeout: 45000 });
      await press(page, 'Back');
      await press(page, 'Back');
      await expect(page.getByRole('heading', { name: 'No further devices nearby' })).toBeVisible({ timeout: 45000 });
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'comes from the fault of the line to its settings', async () => {
      await press(page, 'Diagnose');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Diagnose' }).click();
      await press(page, 'Internet access');
      await expect(page.getByRole('heading', { name: /^Internet line 1/ })).toBeVisible();
    });
  });
});
