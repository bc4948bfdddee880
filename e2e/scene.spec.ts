/*
 * Follows one installer through the traffic and interference figures of a hotel network. A warning
 * limit is entered, refused when too high, accepted, and then looked up on the earlier project
 * page. At the end the connection is cut to see that old figures vanish.
 */
import { expect } from '@playwright/test';
import { begin, isolatedWorld, openTool, press, project, step, test } from './road';

test.describe('how a network serves its clients', () => {
  const sim = isolatedWorld();

  test('an installer sees the last day of a hotel, sets a limit and finds the earlier page', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    // Matches the button both before a limit exists and after, so the same locator serves every
    // step.
    const limit = page.getByRole('button', { name: /^Traffic, last 24 hours (Set a limit|Warn from)/ });
    await step(page, 'sees what disturbs the Wi-Fi', () =>
      expect(page.getByRole('button', { name: /^Interference \d+\/\d+/ })).toBeVisible(),
    );
    await step(page, 'is warned from 300 Mbps on', async () => {
      await limit.click();
      const typed = page.getByRole('textbox', { name: 'Warn from which speed?' });
      // The peak of the day is not suggested, because it is above the highest limit.
      await expect(typed).toHaveValue('');
      // 1200 lies above the maximum of 1000, so the dialog must stay open with a message. The next
      // lines type 300 into the same box.
      await typed.fill('1200');
      await page.getByRole('button', { name: 'OK', exact: true }).click();
      await expect(page.getByText('Enter a number from 0 to 1000.')).toBeVisible();
      await typed.fill('300');
      await page.getByRole('button', { name: 'OK', exact: true }).click();
      // The `\s` also accepts a no-break space between number and unit.
      await expect(limit).toHaveAccessibleName(/300\sMbps$/);
    });
    await step(page, 'finds the same on the earlier page', async () => {
      await openTool(page, 'Earlier project page');
      await expect(limit).toHaveAccessibleName(/300\sMbps$/);
      await press(page, 'All tools');
      await expect(page.getByRole('button', { name: 'New project page' })).toBeVisible();
      await press(page, 'Close');
    });
    await step(page, 'loses the cloud, and yesterday is not shown as today', async () => {
      await page.context().setOffline(true);
      await page.getByRole('button', { name: 'Load again' }).click();
      await expect(page.getByRole('button', { name: /^Interference –/ })).toBeVisible();
      await expect(page.getByRole('heading', { name: 'Traffic, last 24 hours' })).toBeVisible();
      // The heading stays, but the button with the figures must go, just as interference shows a
      // dash instead of numbers.
      await expect(limit).toBeHidden();
    });
  });
});
