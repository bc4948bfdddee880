import { expect, type Page, type Route } from '@playwright/test';
import { answer, begin, field, isolatedWorld, openTool, press, project, step, test } from './road';

const DAY = 24 * 3600 * 1000;

/** Hands such requests to the cloud over to `on`, until `mend` is called. */
const between = async (page: Page, method: string, path: string, on: (route: Route) => Promise<unknown>) => {
  const isIt = (sent: string | null) => !!sent?.includes(path) && sent.includes(`"${method}"`);
  const handler = (route: Route) => (isIt(route.request().postData()) ? on(route) : route.fallback());
  await page.route(/proxy/, handler);
  return { mend: () => page.unroute(/proxy/, handler) };
};

test.describe('sharing clients out', () => {
  const sim = isolatedWorld({ forEach: true });

  const open = async (page: Page, tool: string) => {
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Harbor View Hotel').click();
    await press(page, /^Manage through the cloud/);
    await openTool(page, tool);
  };

  test('access points are balanced in groups', async ({ browser }) => {
    test.slow();
    const { devices, lans } = sim.world;
    const controller = devices.find(({ serialNumber }) => serialNumber === lans[0]?.mainSn);
    if (!controller) throw new Error('no main device');
    Object.assign(controller, { productType: 'DUX', productClass: 'DUX30' });
    const groups = () => controller.documents.ap_lb?.groupInfo ?? [];
    const page = await browser.newPage({ baseURL: sim.url });
    await open(page, 'Load balancing');
    await step(page, 'sees what groups are for', async () => {
      await expect(page.getByRole('heading', { name: 'No groups yet' })).toBeVisible();
    });
    await step(page, 'is told what is missing', async () => {
      await press(page, 'Create a group');
      await field(page, /^Start from/).fill('11');
      await press(page, 'Save');
      await expect(page.getByText('Enter a whole number from 1 to 10.')).toBeVisible();
      await expect(page.getByText('Choose 2 to 16 access points.')).toBeVisible();
    });
    await step(page, 'chooses access points', async () => {
      await press(page, /^Access points/);
      await page.getByRole('checkbox', { name: /Floor 1 terrace/ }).click();
      await page.getByRole('checkbox', { name: /Floor 2 terrace/ }).click();
    });
    await step(page, 'creates the group', async () => {
      await press(page, 'OK');
      await field(page, /^Group name/).fill('Terraces');
      await page.getByRole('radio', { name: 'Traffic' }).click();
      await press(page, 'Save');
      await expect(page.getByText(/^Balanced by: Traffic\s+Access points: 2$/)).toBeVisible();
      expect(groups()).toMatchObject([{ groupName: 'Terraces', mode: 'flow', startThr: '5', accessDenial: '10' }]);
    });
    await step(page, 'adds one to it', async () => {
      await press(page, 'Edit group: Terraces');
      await press(page, /^Access points/);
      await page.getByRole('checkbox', { name: /Floor 3 terrace/ }).click();
      await press(page, 'OK');
      let arrive = () => {};
      const held = new Promise<void>((resolve) => {
        arrive = resolve;
      });
      await between(page, 'PUT', 'ap_lb', (route) => held.then(() => route.continue()));
      await press(page, 'Save');
      // The form is locked while it is saved.
      await expect(page.getByRole('dialog', { name: 'Saving…' })).toBeVisible();
      arrive();
      await expect(page.getByText(/^Balanced by: Traffic\s+Access points: 3$/)).toBeVisible();
    });
    await step(page, 'deletes all', async () => {
      await press(page, 'Delete several');
      await page.getByRole('checkbox', { name: /Terraces/ }).click();
      await press(page, 'Delete selected (1)');
      await answer(page, 'OK');
      await expect(page.getByRole('heading', { name: 'No groups yet' })).toBeVisible();
      expect(groups()).toEqual([]);
    });
  });

  test('clients are led to 5 GHz', async ({ browser }) => {
    test.slow();
    const { networks } = sim.world;
    const hotel = networks.find(({ lnid }) => lnid === 'harborview0001');
    if (!hotel) throw new Error('no hotel');
    const page = await browser.newPage({ baseURL: sim.url });
    const { mend } = await between(page, 'GET', 'band_steering', (route) =>
      route.request().postData()?.includes('/ability') ? route.fallback() : route.abort(),
    );
    await open(page, 'Prefer 5 GHz');
    const toggle = page.getByRole('switch');
    await step(page, 'is not told that it is off while that is unknown', async () => {
      await expect(page.getByText('This could not be read')).toBeVisible();
      await expect(toggle).toHaveCount(0);
      await mend();
      await press(page, 'Try again');
    });
    await step(page, 'switches it on, and sees that it is on though no answer came', async () => {
      const { mend } = await between(page, 'PUT', 'band_steering', async (route) => {
        await route.fetch();
        await route.abort();
        let isUnread = true;
        await between(page, 'GET', 'band_steering', async (reading) => {
          await (isUnread ? reading.abort() : reading.fallback());
          isUnread = false;
        });
      });
      const place = await toggle.boundingBox();
      await toggle.click();
      await expect(page.getByRole('row')).toHaveCount(8);
      await expect(toggle).toBeChecked();
      expect(await toggle.boundingBox()).toEqual(place);
      await expect(page.getByText(/could not be set to/)).toHaveCount(0);
      await mend();
    });
    await step(page, 'says after a week how it went', async () => {
      hotel.documents.steeredSince = sim.world.clock.now() - 8 * DAY;
      await press(page, 'Back');
      await openTool(page, 'Prefer 5 GHz');
      await press(page, 'Yes, it is better');
      await expect(page.getByText('Thank you for your answer')).toBeVisible();
      expect(hotel.documents.steeringComment).toBe(1);
    });
    await step(page, 'thinks twice before switching it off', async () => {
      await toggle.click();
      await press(page, 'Cancel');
      await expect(toggle).toBeChecked();
      await toggle.click();
    });
    await step(page, 'switches it off', async () => {
      await press(page, 'Switch off');
      await expect(toggle).not.toBeChecked();
      await expect(page.getByRole('row')).toHaveCount(0);
    });
  });
});
