import { expect, type Page } from '@playwright/test';
import { begin, newAccount, project, step, test } from './road';

/** Returns a result of the search. The list of projects behind it may have the same name. */
const result = (page: Page, name: string) => page.getByRole('button', { name }).last();

/** Delays the mall's answer to this word. */
const slowMall = (page: Page, word: string) =>
  page.route(new RegExp(`/mall/.*fuzzy=${word}&`), async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1500));
    await route.continue();
  });

/** How far the list is scrolled. */
const place = (page: Page) =>
  page.evaluate(() => Math.max(...[...document.querySelectorAll('div')].map(({ scrollTop }) => scrollTop)));

for (const edition of ['intl', 'default'] as const) {
  test(`${edition}: one search finds projects, products, quotes and pages`, async ({ page, request }) => {
    const account = await newAccount(request, edition, [
      'Corner Hotel',
      ...Array.from({ length: 8 }, (_, index) => `House ${index}`),
      'Corner Bakery',
    ]);
    await begin(page, edition, account);
    await expect(project(page, 'Corner Bakery')).toBeVisible();
    await step(page, 'looks into the search, and finds the list where he left it', async () => {
      await project(page, 'Corner Bakery').hover();
      await page.mouse.wheel(0, 300);
      await expect.poll(() => place(page)).toBe(300);
      await page.getByRole('button', { name: 'Search everywhere' }).click();
      await page.getByRole('button', { name: 'Cancel' }).click();
      await expect.poll(() => place(page)).toBe(300);
    });
    await page.getByRole('button', { name: 'Search everywhere' }).click();
    const box = page.getByRole('searchbox', { name: 'Search everywhere' });

    await slowMall(page, 'switch');
    await step(page, 'changes his mind while the cloud still looks for the first word', async () => {
      await box.fill('switch');
      await expect(page.getByText('Still searching in the cloud…')).toBeVisible();
      await box.fill('hotel');
      await expect(result(page, 'Corner Hotel')).toBeVisible();
      await expect(page.getByText('Small hotel')).toBeVisible();
      await page.waitForTimeout(1500);
      await expect(page.getByText('LQ10G-P switch')).toBeHidden();
    });
    await step(page, 'finds a page of the application', async () => {
      await box.fill('friends');
      await expect(result(page, 'Share the application with friends')).toBeVisible();
    });
    await step(page, 'finds a project while the cloud does not answer', async () => {
      await page.route(/\/mall\//, (route) => route.abort());
      await box.fill('lq10');
      await expect(page.getByText('The cloud could not be searched')).toBeVisible();
      await box.fill('bakery');
      await result(page, 'Corner Bakery').click();
      await expect(page.getByRole('heading', { name: 'Corner Bakery' })).toBeVisible();
    });
  });
}
