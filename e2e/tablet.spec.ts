/*
 * Opens the same project at 1024 by 768 pixels, first through the cloud and then on site, and lets
 * each page load fully within its step.
 */
import { expect } from '@playwright/test';
import { begin, isolatedWorld, openOnSite, phone, press, project, step, test } from './road';

// On a wide window more is in view at once, and can move.

const PASSWORD = 'Network-2026';

test.describe('on a tablet', () => {
  const sim = isolatedWorld();

  test('intl: a project’s page hardly moves while it is read', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url, viewport: { width: 1024, height: 768 } });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    const expectAll = async () => {
      await expect(page.getByRole('button', { name: /^HarborView-Staff/ })).toBeVisible();
      await expect(page.getByRole('button', { name: /^Device offline/ }).first()).toBeVisible();
      // Waits until the network has been quiet for half a second, so that content arriving late
      // still falls within the step.
      await page.waitForLoadState('networkidle');
    };
    await step(page, 'opens the hotel through the cloud', async () => {
      await project(page, 'Harbor View Hotel').click();
      await press(page, /^Manage through the cloud/);
      await expectAll();
      // Returns to the list of projects, where the next step looks for the hotel.
      await press(page, 'Back');
    });
    await step(page, 'opens it on site', async () => {
      await phone(page, 'wifi/join', { ssid: 'HarborView-Staff', password: 'Staff-2026' });
      await openOnSite(page, 'Harbor View Hotel');
      await expectAll();
    });
  });
});
