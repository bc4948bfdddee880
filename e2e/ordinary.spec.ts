/*
 * Walks one session from the login form into a site, through two of its tools and back out, then
 * between two tabs, and ends where the site's button is on the screen again.
 */
import { expect, test } from '@playwright/test';

// An ordinary script, without the helpers of the other tests: each press comes as soon as the browser can make it.

test('every press counts', async ({ page }) => {
  // A string has to equal the whole accessible name, while a pattern may match part of it. Where
  // several buttons fit, `.last()` takes the one latest in the document instead of failing on the
  // ambiguity.
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: typeof name === 'string' }).last();
  const tab = (name: string) => page.getByRole('tab', { name, exact: true });
  await page.goto('/?edition=intl&lang=en');
  await button('Sign in').click();
  await page.getByRole('textbox', { name: 'Email address' }).fill('installer@example.com');
  await page.getByRole('textbox', { name: 'Password' }).fill('Network-2026');
  await button('Sign in').click();
  await button(/^Maple Street Office, /).click();
  await button(/^Manage through the cloud/).click();
  for (const tool of ['Wi-Fi', 'Alarms']) {
    await button('All tools').click();
    await page.getByRole('dialog').getByRole('button', { name: tool, exact: true }).click();
    await expect(page.getByRole('heading', { name: tool, exact: true })).toBeVisible();
    await button('Back').click();
  }
  await button('Back').click();
  for (const name of ['Me', 'Projects', 'Me', 'Projects']) {
    await tab(name).click();
    await expect(tab(name)).toHaveAttribute('aria-selected', 'true');
  }
  await expect(button(/^Maple Street Office, /)).toBeVisible();
});
