/*
 * Uses the tools of one network, first through the cloud and at the end on site. Between the steps
 * the cloud is silenced and restored, to see that tools and questions cope with missing answers.
 * The order matters: the restart needs the network online, and the reset comes last because it
 * removes the project from the list.
 */
import { expect, type Page } from '@playwright/test';
import { answer, begin, field, isolatedWorld, openTool, phone, press, project, step, test } from './road';

const PASSWORD = 'Network-2026';
const SITE = 'Maple Street Office';
const LNID = 'maplestreet001';

const openSite = async (page: Page) => {
  await project(page, SITE).click();
  await page.getByRole('button', { name: 'Manage through the cloud' }).click();
};
const online = (page: Page, count: string) => page.getByRole('button', { name: `Devices online ${count}` });

test.describe('the toolbox', () => {
  const sim = isolatedWorld();

  test('restarts a network from afar, and resets it on site', async ({ browser }) => {
    test.slow();
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await step(page, 'need not wait for a silent cloud', async () => {
      await openSite(page);
      // The page has to be loaded before the cloud falls silent.
      await expect(online(page, '5/5')).toBeVisible();
      // A handler that does nothing leaves the requests pending: they neither fail nor get an
      // answer.
      await page.route(/\/cloud/, () => {});
      await openTool(page, 'Prefer 5 GHz');
      await press(page, 'Cancel');
      await page.unroute(/\/cloud/);
      await openTool(page, 'Roaming');
      await expect(page.getByRole('alertdialog')).toContainText('no newer one yet');
      await answer(page, 'OK');
    });
    await step(page, 'goes back before the question is there, and again once it is', async () => {
      const question = page.getByRole('alertdialog');
      await page.route(/\/cloud/, () => {});
      await openTool(page, 'Restart');
      await page.keyboard.press('Escape');
      // The question waits for the cloud up to a second.
      await page.waitForTimeout(1500);
      // A hidden question proves something only after the wait above, as this check passes at once
      // if nothing is there yet.
      await expect(question).toBeHidden();
      await page.unroute(/\/cloud/);
      await openTool(page, 'Restart');
      await expect(question).toContainText(SITE);
      // An early Escape may be ignored, so key and check are repeated together. The short timeout
      // keeps each round brief.
      await expect(async () => {
        // Until he can have read the question, it stays.
        await page.keyboard.press('Escape');
        await expect(question).toBeHidden({ timeout: 300 });
      }).toPass();
    });
    await step(page, 'restarts the network, after a second thought', async () => {
      await openTool(page, 'Restart');
      await answer(page, 'Cancel');
      await openTool(page, 'Restart');
      await answer(page, 'Restart');
      await expect(page.getByRole('alertdialog')).toContainText('are restarting');
      const away = sim.world.devices.filter(({ networkId, awayUntil }) => networkId === LNID && awayUntil);
      // The comparison is exact: three devices of this network are away, all of one product type,
      // and no other.
      expect(away.map(({ productType }) => productType)).toEqual(['KIV', 'KIV', 'KIV']);
      await answer(page, 'Got it');
    });
    await step(page, 'sees it come back', async () => {
      await openSite(page);
      await expect(async () => {
        // Each round loads again and allows two seconds, because the devices need time to return.
        await press(page, 'Load again');
        await expect(online(page, '5/5')).toBeVisible({ timeout: 2000 });
      }).toPass();
    });
    await step(page, 'is sent to the site for a reset', async () => {
      await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
      await openTool(page, 'Reset');
      await answer(page, 'Switch over');
      await field(page, /password/i).fill(PASSWORD);
      await press(page, 'OK');
    });
    await step(page, 'resets the network, which leaves the list', async () => {
      await answer(page, 'Reset');
      await expect(page.getByRole('alertdialog')).toContainText('factory settings');
      await answer(page, 'Got it');
      // Seeing another project first shows that the list is there. Otherwise the missing site
      // could just mean that nothing is drawn yet.
      await expect(project(page, 'Harbor View Hotel')).toBeVisible();
      await expect(project(page, SITE)).toBeHidden();
    });
  });
});
