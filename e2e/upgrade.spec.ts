import { expect, type Page, test } from '@playwright/test';
import { begin, openTab, restart, step, world } from './road';

const NEW = 'X62P7, Release(06186207)';

/** A page of the cloud offers the upgrade of a project. */
const openUpgrade = async (page: Page, lnid: string) => {
  await openTab(page, 'Discover');
  const frame = page.frameLocator('iframe').first().locator('body');
  await frame.evaluate((_, message) => parent.postMessage(message, '*'), offer(lnid));
};
const offer = (lnid: string) => JSON.stringify({ command: 'upgradeNet', payload: { lnid } });

const sites = [
  {
    edition: 'intl',
    installer: 'installer@example.com',
    lnid: 'cedarlane00001',
    well: 'Villa router',
    ill: 'Upstairs',
  },
  { edition: 'default', installer: '19900000001', lnid: 'riverside00001', well: 'Ward', ill: 'Waiting room' },
] as const;

for (const { edition, installer, lnid, well, ill } of sites) {
  test(`${edition}: an installer upgrades a site and reads what became of it`, async ({ page: first, request }) => {
    test.slow();
    let page = first;
    const devices: { networkId: string; hostName: string; serialNumber: string }[] = await world(request, 'devices');
    for (const { hostName, serialNumber } of devices.filter(({ networkId }) => networkId === lnid)) {
      if (hostName !== well && hostName !== ill) continue;
      const documents = hostName === ill ? { firmware: 'kept' } : {};
      await world(request, `devices/${serialNumber}`, { recommended: NEW, documents });
    }
    await begin(page, edition, installer, 'Network-2026');
    await step(page, 'starts the upgrade', async () => {
      await openUpgrade(page, lnid);
      await page.getByRole('button', { name: 'Upgrade now' }).click();
      await expect(page.getByText('Restarting').first()).toBeVisible();
    });
    page = await restart(page);
    await step(page, 'opens the application again and finds the upgrade under way', async () => {
      await openUpgrade(page, lnid);
      await expect(page.getByRole('progressbar')).toBeVisible();
    });
    await step(page, 'reads which device was not upgraded', async () => {
      await expect(page.getByRole('heading', { name: 'Last upgrade' })).toBeVisible({ timeout: 60000 });
      await expect(page.getByText('It still runs X62P2')).toBeVisible();
      const order = await page.getByText(/^(Failed|Done|Villa router|Upstairs|Ward|Waiting room)$/).allInnerTexts();
      expect(order.slice(-4)).toEqual(['Failed', ill, 'Done', well]);
    });
  });
}
