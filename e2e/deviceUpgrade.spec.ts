import { expect, type Page } from '@playwright/test';
import { type Simulator, startSimulator } from '../simulator/start';
import { begin, openOnSite, project, step, test } from './road';

const PASSWORD = 'Network-2026';

const openDevice = async (page: Page, model: string, name: string) => {
  await page.getByRole('button', { name: `${model}, ` }).click();
  await page.getByRole('button', { name }).click();
};

test.describe('one device gets new firmware', () => {
  let sim: Simulator;
  test.beforeAll(async () => {
    sim = await startSimulator({ speed: 20, devServer: process.env.BASE_URL });
  });
  test.afterAll(() => sim.close());

  const deviceCalled = (name: string) => sim.world.devices.find(({ hostName }) => hostName === name);

  test('through the cloud only this device is upgraded', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'default', '19900000001', PASSWORD);
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await openDevice(page, 'KIV40', 'Floor 1 room 102');
    await step(page, 'opens the upgrade from its page', async () => {
      await page.getByRole('button', { name: /^Upgrade/ }).click();
      await expect(page.getByRole('heading', { name: '1 device selected' })).toBeVisible();
    });
    await step(page, 'begins it, and finds it under way on the page of the device', async () => {
      const point = deviceCalled('Floor 1 room 102');
      await page.getByRole('button', { name: 'Upgrade now' }).click();
      await expect.poll(() => point?.awayUntil).toBeGreaterThan(sim.world.clock.now());
      Object.assign(point ?? {}, { awayUntil: Number.POSITIVE_INFINITY });
      await page.getByRole('button', { name: 'Back' }).last().click();
      await expect(page.getByRole('button', { name: /^Installing the new firmware/ })).toBeVisible();
      await expect(page.getByText('This device is offline')).toBeHidden();
    });
  });

  test('on site the phone brings it to an access point', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await openOnSite(page, 'Harbor View Hotel');
    await openDevice(page, 'KIV40', 'Floor 1 room 101');
    await step(page, 'is told what the upgrade does', async () => {
      await page.getByRole('button', { name: /^Upgrade/ }).click();
      await expect(page.getByRole('alertdialog')).toContainText('its clients lose their connection');
    });
    await step(page, 'has the file fetched', async () => {
      await page.getByRole('alertdialog').getByRole('button', { name: 'Upgrade' }).click();
      await page.getByRole('button', { name: 'Download' }).click();
    });
    const point = deviceCalled('Floor 1 room 101');
    await step(page, 'leaves, and finds it under way on the page of the device', async () => {
      await page.getByRole('button', { name: 'Upgrade now' }).click();
      await expect.poll(() => point?.awayUntil).toBeGreaterThan(sim.world.clock.now());
      Object.assign(point ?? {}, { awayUntil: Number.POSITIVE_INFINITY });
      await page.getByRole('button', { name: 'Back' }).last().click();
      await project(page, 'Harbor View Hotel').click();
      await page.getByRole('button', { name: 'Manage on site' }).click();
      await openDevice(page, 'KIV40', 'Floor 1 room 101');
      await expect(page.getByRole('button', { name: /^Installing the new firmware/ })).toBeVisible();
      await expect(page.getByText('This device is offline')).toBeHidden();
    });
    await step(page, 'waits until it runs', async () => {
      await page.getByRole('button', { name: /^Installing the new firmware/ }).click();
      Object.assign(point ?? {}, { awayUntil: 0 });
      await expect(page.getByText('runs X62P5')).toBeVisible({ timeout: 60000 });
      expect(deviceCalled('Floor 1 room 101')?.software).toContain('X62P5');
    });
    await step(page, 'is back on its page', async () => {
      await page.getByRole('button', { name: 'Back' }).last().click();
      await page.getByRole('button', { name: 'KIV40 Online AP Details' }).click();
      await expect(page.getByText('X62P5', { exact: true })).toBeVisible();
      await expect(page.getByRole('button', { name: /^Upgrade/ })).toBeHidden();
    });
  });
});
