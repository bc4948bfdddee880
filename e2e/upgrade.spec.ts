/*
 * Upgrades the firmware of a site for each edition and follows it from the start to the result.
 * The test steers the simulated job directly: it stops the job from ending while the application
 * is reopened and the devices are away, then restores the end. Both tests share one simulator, but
 * each prepares only the devices named in its own entry.
 */
import { expect, type Page } from '@playwright/test';
import { type Simulator, startSimulator } from '../simulator/start';
import { begin, project, restart, step, test } from './road';

const NEW_FIRMWARE = 'X62P7, Release(06186207)';

const sites = [
  {
    edition: 'intl',
    installer: 'installer@example.com',
    name: 'Cedar Lane Villa',
    well: 'Villa router',
    ill: 'Upstairs',
  },
  { edition: 'default', installer: '19900000001', name: 'Riverside Clinic', well: 'Ward', ill: 'Waiting room' },
] as const;

const openUpgrade = async (page: Page, name: string) => {
  await project(page, name).click();
  await page.getByRole('button', { name: 'Manage through the cloud' }).click();
  await page.getByRole('button', { name: 'Firmware upgrade' }).click();
};

test.describe('firmware', () => {
  // Assigned only in `beforeAll`, so the world must be read within a test, not while the tests are
  // being declared.
  let sim: Simulator;
  test.beforeAll(async () => {
    sim = await startSimulator({ speed: 10, devServer: process.env.BASE_URL });
  });
  test.afterAll(() => sim.close());

  for (const { edition, installer, name, well, ill } of sites) {
    test(`${edition}: an installer upgrades a site and reads the result`, async ({ browser }) => {
      const { devices, networks, clock } = sim.world;
      for (const device of devices) {
        if (device.hostName === well) device.recommended = NEW_FIRMWARE;
        // This device is offered the same firmware, but its `documents` are replaced as a whole.
        // At the end it is the one expected to have failed.
        if (device.hostName === ill)
          Object.assign(device, { recommended: NEW_FIRMWARE, documents: { firmware: 'kept' } });
      }
      // A function, because the job doesn't exist until the upgrade has started.
      const jobs = () => networks.find((network) => network.name === name)?.documents.upgradeJobs ?? [];
      // Not a constant, since `restart` returns the page to go on with.
      let page = await (await browser.newContext({ baseURL: sim.url })).newPage();
      await begin(page, edition, installer, 'Network-2026');
      await step(page, 'starts the upgrade', async () => {
        await openUpgrade(page, name);
        await page.getByRole('button', { name: 'Upgrade now' }).click();
        await expect(page.getByText(/a device that loses its power now can be damaged/)).toBeVisible();
        await expect(page.getByRole('progressbar', { name: 'Installing the new firmware' })).toBeVisible();
      });
      // Keep it running until the user is back.
      const [job] = jobs();
      // Keeps the real end, which the last step needs, before it is overwritten with one that
      // never comes.
      const { ends } = job;
      job.ends = Number.POSITIVE_INFINITY;
      await step(page, 'opens the application again and finds the upgrade under way', async () => {
        page = await restart(page);
        await openUpgrade(page, name);
        await expect(page.getByRole('progressbar', { name: 'Installing the new firmware' })).toBeVisible();
        // Opening the upgrade again must find the running job and not start a second one.
        expect(jobs()).toHaveLength(1);
      });
      await step(page, 'sees on the project’s page why devices are away', async () => {
        const upgraded = devices.filter(({ hostName }) => hostName === well || hostName === ill);
        for (const device of upgraded) device.awayUntil = Number.POSITIVE_INFINITY;
        await page.getByRole('button', { name: 'Back' }).click();
        await page.getByRole('button', { name: 'Load again' }).click();
        await expect(page.getByRole('status').getByText('Installing the new firmware')).toBeVisible();
        // Checked after the status is visible, so the page has loaded and explains the absence
        // instead of reporting access points as offline.
        await expect(page.getByText(/access points? offline$/)).toBeHidden();
        for (const device of upgraded) device.awayUntil = 0;
        await page.getByRole('button', { name: 'Firmware upgrade' }).click();
        await expect(page.getByRole('progressbar', { name: 'Installing the new firmware' })).toBeVisible();
      });
      await step(page, 'reads which device was not upgraded', async () => {
        // The job gets its end back once the simulated clock has passed it, so it is over from
        // that moment.
        await expect.poll(() => clock.now()).toBeGreaterThan(ends);
        job.ends = ends;
        await expect(page.getByRole('heading', { name: 'Last upgrade' })).toBeVisible();
        await expect(page.getByText('It still runs B62P2')).toBeVisible();
        // The pattern matches whole texts, in the order of the page. `allInnerTexts` doesn't wait,
        // so the result must already be visible.
        const order = await page.getByText(new RegExp(`^(Failed|Done|${well}|${ill})$`)).allInnerTexts();
        // Only the last four count, as the same words may stand further up. For the villa they are
        // Failed, Upstairs, Done, Villa router.
        expect(order.slice(-4)).toEqual(['Failed', ill, 'Done', well]);
      });
    });
  }
});
