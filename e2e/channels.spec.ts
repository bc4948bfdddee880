import { expect } from '@playwright/test';
import { answer, begin, isolatedWorld, press, project, step, test } from './road';

test.describe('channels', () => {
  const sim = isolatedWorld();

  test('are optimised, and less disturbed afterwards', async ({ browser }) => {
    test.slow();
    const page = await browser.newPage({ baseURL: sim.url });
    // Lets the test skip the half minute that the access points need.
    await page.clock.install();
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await step(page, 'sees which access points are disturbed', async () => {
      await project(page, 'Harbor View Hotel').click();
      await press(page, /^Manage through the cloud/);
      await press(page, /^Optimise/);
      await expect(page.getByText('Some access points are seriously disturbed')).toBeVisible();
      await expect(page.getByText('serious', { exact: true }).first()).toBeVisible();
    });
    await step(page, 'looks at the channels, and finds what was measured before', async () => {
      const measured = () => sim.world.networks.find(({ lnid }) => lnid === 'harborview0001')?.documents.radiosAsked;
      const before = measured();
      await press(page, 'By hand');
      await expect(page.getByRole('button', { name: /^2.4 GHz/ }).first()).toBeVisible();
      await press(page, 'Back');
      await expect(page.getByText('Channels now')).toBeVisible();
      expect(measured()).toBe(before);
    });
    const loads = () => sim.world.devices.flatMap(({ radios }) => radios.map(({ chutil }) => chutil)).join();
    const loadsBefore = loads();
    await step(page, 'has them choose better channels', async () => {
      await press(page, 'Find better channels');
      await expect(page.getByRole('progressbar', { name: 'Choosing the best channels' })).toBeVisible();
    });
    await step(page, 'looks elsewhere meanwhile, and finds it still running', async () => {
      await press(page, 'Back');
      await press(page, /^Optimise/);
      await expect(page.getByRole('progressbar', { name: 'Choosing the best channels' })).toBeVisible();
    });
    await step(page, 'reads what became better, on the second try', async () => {
      // The simulated access points need real time: `page.clock` moves only that of the page.
      await expect.poll(loads).not.toBe(loadsBefore);
      await page.route(/analyser/, (route) => route.abort());
      await page.clock.fastForward(31000);
      await expect(page.getByText('The result could not be read')).toBeVisible();
      await page.unroute(/analyser/);
      await press(page, 'Try again');
      await expect(page.getByRole('heading', { name: /^Less interference at \d+ access points?$/ })).toBeVisible();
      await expect(page.getByText(/% less/).first()).toBeVisible();
    });
    await step(page, 'sets one by hand', async () => {
      await press(page, 'Back');
      await expect(page.getByText(/^Optimised\./)).toBeVisible();
      await press(page, 'By hand');
      await page
        .getByRole('button', { name: /^2.4 GHz/ })
        .first()
        .click();
      await page.getByRole('radio', { name: '13' }).click();
      await press(page, 'OK');
      await press(page, 'Save');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Start' }).click();
      await expect(page.getByRole('progressbar')).toBeVisible();
      await expect.poll(() => sim.world.devices.filter(({ radios }) => radios[0]?.channel === 13).length).toBe(1);
      await page.clock.fastForward(31000);
      await expect(page.getByText('Channels now')).toBeVisible();
      await expect(page.getByText('13', { exact: true })).toBeVisible();
    });
    await step(
      page,
      'sets another, and is back before it is saved: that is not taken for an optimisation',
      async () => {
        let arrive = () => {};
        const held = new Promise<void>((resolve) => {
          arrive = resolve;
        });
        await page.route(/proxy/, async (route) => {
          if (/"PUT".*channel_power/.test(`${route.request().postData()}`)) await held;
          await route.continue();
        });
        await press(page, 'By hand');
        await page
          .getByRole('button', { name: /^2.4 GHz/ })
          .last()
          .click();
        await page.getByRole('radio', { name: '12' }).click();
        await press(page, 'OK');
        await press(page, 'Save');
        await answer(page, 'Start');
        await press(page, 'Back');
        await answer(page, 'Leave');
        await press(page, 'Back');
        await press(page, /^Optimise/);
        arrive();
        await expect(page.getByText('Channels now')).toBeVisible();
        await expect.poll(() => sim.world.devices.some(({ radios }) => radios[0]?.channel === 12)).toBe(true);
        await expect(page.getByText('Channels now')).toBeVisible();
      },
    );
  });
});
