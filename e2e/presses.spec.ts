import { expect, type Locator, type Page } from '@playwright/test';
import { isolatedWorld, open, project, signIn, step, test } from './road';

const sim = isolatedWorld();

/** A quick user aims at something new after this time. */
const LOOK_MS = 350;

/** Presses what is in front as soon as a quick user can. `times`: 2 for a double press. */
const touch = async (target: Locator, times = 1) => {
  // Waits until it is at rest.
  await target.click({ trial: true });
  await target.page().waitForTimeout(LOOK_MS);
  await target.click({ clickCount: times, delay: 40 });
};

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last();
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });

test('a double press does what a single one does, and quick presses count', async ({ browser }) => {
  const page = await browser.newPage({ baseURL: sim.url });
  await open(page, 'intl');
  await step(page, 'The user signs in', async () => {
    await touch(button(page, /^Sign in$/));
    await page.waitForTimeout(LOOK_MS);
    await signIn(page, 'installer@example.com', 'Network-2026');
    await expect(page.getByRole('heading', { name: 'Projects' })).toBeVisible();
  });
  await step(page, 'A double press on a project only opens the question how to manage it', async () => {
    await touch(project(page, 'Maple Street Office'), 2);
    await expect(button(page, /^Manage through the cloud/)).toBeVisible();
    await page.waitForTimeout(1000);
    await expect(button(page, /^Manage through the cloud/)).toBeVisible();
  });
  await step(page, 'An answer counts as soon as he has seen the question', async () => {
    await touch(button(page, /^Manage through the cloud/));
    await expect(button(page, 'All tools')).toBeVisible();
  });
  await step(page, 'A double press on “Back” closes one page', async () => {
    await touch(button(page, 'All tools'));
    await touch(page.getByRole('dialog').getByRole('button', { name: 'Wi-Fi', exact: true }));
    await expect(page.getByRole('heading', { name: 'Wi-Fi', exact: true })).toBeVisible();
    await touch(button(page, 'Back'), 2);
    await page.waitForTimeout(1000);
    await expect(button(page, 'All tools')).toBeVisible();
  });
  await step(page, 'Tabs open as quickly as he presses them', async () => {
    await touch(button(page, 'Back'));
    await touch(tab(page, 'Me'));
    for (const name of ['Projects', 'Me', 'Projects']) {
      await tab(page, name).click();
      await expect(tab(page, name)).toHaveAttribute('aria-selected', 'true');
    }
  });
  await page.close();
});
