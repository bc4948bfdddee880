import { expect, type Page } from '@playwright/test';
import { begin, isolatedWorld, openTool, press, project, step, test } from './road';

const OFFICE = 'maplestreet001';

const openSite = async (page: Page, name: string) => {
  await project(page, name).click();
  await press(page, /^Manage through the cloud/);
};

test.describe('optimising by itself', () => {
  // Slow phones leave a tuning and come back to it while it runs.
  const sim = isolatedWorld({ speed: 3 });

  test('an installer tunes a site, and has it tune itself every week', async ({ browser }) => {
    test.slow();
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'default', '19900000001', 'Network-2026');
    await step(page, 'starts the tuning', async () => {
      await openSite(page, 'Harbor View Hotel');
      await openTool(page, 'Auto-tune');
      await press(page, 'Tune now');
      await expect(page.getByRole('progressbar', { name: 'Listening to the surroundings' })).toBeVisible();
    });
    await step(page, 'leaves it running, and finds it again', async () => {
      await press(page, 'Leave it running');
      await openTool(page, 'Auto-tune');
      await expect(page.getByRole('progressbar')).toBeVisible();
    });
    await step(page, 'reads that it became better, and what was changed', async () => {
      await expect(page.getByRole('heading', { name: 'The Wi-Fi is 23 % better' })).toBeVisible();
      await press(page, /^What was changed/);
      await expect(page.getByText('Floor 1 lobby')).toBeVisible();
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'chooses an hour for every week', async () => {
      await press(page, /^Once a week by itself/);
      await page.getByRole('switch').click();
      await page.getByRole('radio', { name: 'Wed' }).click();
      await press(page, 'Save');
      await expect(page.getByText('Wednesday 03:00')).toBeVisible();
      // The page shows the new time before the devices have it.
      const schedules = () => sim.world.devices.map(({ documents }) => documents.zar_time).filter(Boolean);
      await expect.poll(schedules).toEqual([{ enable: '1', week: '3', time: '03:00' }]);
    });
  });

  test('the cloud tunes the access points of the other family, or says that it failed', async ({ browser }) => {
    test.slow();
    const { devices, networks } = sim.world;
    for (const device of devices) if (device.networkId === OFFICE && device.radios.length) device.productType = 'AP';
    const network = networks.find(({ lnid }) => lnid === OFFICE);
    if (!network) throw new Error(OFFICE);
    network.documents.rrmFails = true;
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    const optimise = async () => {
      await press(page, 'Optimise');
      await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
      await expect(page.getByRole('progressbar', { name: 'Optimising the Wi-Fi' })).toBeVisible();
      await expect.poll(() => network.documents.rrm.runs[0].rrmStatus, { timeout: 30000 }).not.toBe('running');
      await press(page, 'Leave it running');
    };
    await step(page, 'names the kind of place and starts', async () => {
      await openSite(page, 'Maple Street Office');
      await press(page, /^Optimise/);
      await page.getByRole('radio', { name: 'Office' }).click();
      await press(page, 'Next');
      await optimise();
    });
    await step(page, 'reads that it failed, and tries again', async () => {
      await press(page, /^Optimise/);
      await expect(page.getByRole('heading', { name: 'The last optimisation failed' })).toBeVisible();
      network.documents.rrmFails = false;
      await press(page, 'Optimise again');
      await optimise();
    });
    await step(page, 'sees the better channels', async () => {
      await press(page, /^Optimise/);
      await expect(page.getByRole('heading', { name: 'The last optimisation is complete' })).toBeVisible();
      await press(page, 'What it changed');
      await expect(page.getByRole('heading', { name: /^A better channel for \d+ access points?$/ })).toBeVisible();
    });
  });
});
