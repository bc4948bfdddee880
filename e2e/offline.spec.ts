import { expect, test } from '@playwright/test';
import { type Simulator, startSimulator } from '../simulator/start';
import { begin, project, restart, step } from './road';

test.describe('access points are off', () => {
  let site: Simulator;
  test.beforeAll(async () => {
    site = await startSimulator({ speed: 5, devServer: process.env.BASE_URL });
    const point = site.world.devices.find(({ hostName }) => hostName === 'Floor 1 room 101');
    // It has power, but its cable leads nowhere.
    Object.assign(point ?? {}, { status: 'OFF', documents: { fault: ['B'] } });
  });
  test.afterAll(() => site.close());

  for (const edition of ['intl', 'default'] as const) {
    test(`${edition}: the reason is one press away`, async ({ browser }) => {
      let page = await (await browser.newContext({ baseURL: site.url })).newPage();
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
      await step(page, 'looks for further devices near by', async () => {
        await page.getByRole('button', { name: /^Devices nearby/ }).click();
        await expect(page.getByRole('progressbar', { name: 'Searching for devices nearby' })).toBeVisible();
        await expect(page.getByRole('button', { name: 'Search again' })).toBeVisible({ timeout: 45000 });
      });
    });
  }
});
