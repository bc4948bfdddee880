import { expect, type Page, test } from '@playwright/test';
import { begin, isolatedWorld, project, step } from './road';

const SITE = 'Maple Street Office';
const CARDS = ['Maintenance', 'Project settings', 'Advanced settings'];

/** What stands where this version has no page for a programme. */
const MISSING = /this version of the application has no page/i;

const isMissing = (page: Page) =>
  page
    .getByText(MISSING)
    .first()
    .waitFor({ timeout: 1200 })
    .then(
      () => true,
      () => false,
    );

const toolNames = (page: Page) =>
  page.evaluate((titles) => {
    const headings = [...document.querySelectorAll('[role=heading], h1, h2, h3')];
    return headings.flatMap((heading) => {
      if (!titles.includes(heading.textContent ?? '')) return [];
      let card = heading.parentElement;
      while (card && card.querySelectorAll('button').length < 2) card = card.parentElement;
      return [...(card?.querySelectorAll('button') ?? [])].map((tool) => tool.textContent ?? '');
    });
  }, CARDS);

const tool = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();

/** What the header in front says. A question that is just closing lies over it, empty. */
const titleOf = (page: Page) =>
  page.evaluate(() => document.elementsFromPoint(70, 18).find((part) => part.textContent)?.textContent ?? '');

/** Leaves whatever a tool has opened, until the network's page is in front again. */
const comeBack = async (page: Page) => {
  const question = page.getByRole('alertdialog').or(page.getByRole('dialog')).last();
  const answer = question.getByRole('button', { name: /^(Cancel|Not now|Later|Next time|OK|Got it|Close)$/ }).first();
  for (let tries = 0; tries < 6; tries++) {
    if (await answer.isVisible()) await answer.click();
    await expect(question).toBeHidden();
    const title = await titleOf(page);
    if (title === SITE) return;
    await page.getByRole('button', { name: 'Back', exact: true }).last().click();
    await expect.poll(() => titleOf(page)).not.toBe(title);
  }
  expect(await titleOf(page)).toBe(SITE);
};

test.describe('the whole application', () => {
  const town = isolatedWorld();

  for (const edition of ['intl', 'default'] as const) {
    test(`${edition}: every tool opens what it names`, async ({ browser }) => {
      // Every tool is opened, one after the other.
      test.setTimeout(400000);
      const page = await browser.newPage({ baseURL: town.url });
      const account = edition === 'intl' ? 'installer@example.com' : '19900000001';
      await begin(page, edition, account, 'Network-2026');
      await project(page, SITE).click();
      await page.getByRole('button', { name: 'Manage through the cloud' }).click();
      await expect(page.getByRole('button', { name: 'Devices online 5/5' })).toBeVisible();
      const missing: string[] = [];
      for (const name of await toolNames(page)) {
        await step(page, name, async () => {
          await tool(page, name).click();
          if (await isMissing(page)) missing.push(name);
          await comeBack(page);
          await expect(page.getByText(MISSING)).toHaveCount(0);
        });
      }
      expect(missing).toEqual([]);
    });
  }

  test('every programme tells that it is in use, or leads to where it is set up', async ({ browser }) => {
    test.setTimeout(400000);
    const page = await browser.newPage({ baseURL: town.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, SITE).click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    const programmes = page.getByRole('tab');
    await expect(programmes.filter({ hasText: 'Guest Wi-Fi' })).toBeVisible();
    const names = await programmes.allTextContents();
    expect(names.length).toBeGreaterThan(10);
    expect(names.pop()).toBe('Settings');
    const missing: string[] = [];
    for (const name of names) {
      await step(page, name, async () => {
        await page.getByRole('tab', { name, exact: true }).click();
        const start = page.getByRole('button', { name: 'Set it up', exact: true });
        const inUse = page
          .getByRole('switch', { name, exact: true })
          .or(page.getByRole('button', { name: /^Devices online/ }));
        await expect(start.or(inUse)).toBeVisible();
        if (!(await start.isVisible())) return;
        const before = await page.locator('body').innerText();
        await start.click();
        // A question, a page, a reason, or the programme itself.
        await expect.poll(() => page.locator('body').innerText()).not.toBe(before);
        if (await isMissing(page)) missing.push(name);
        await comeBack(page);
        await expect(page.getByText(MISSING)).toHaveCount(0);
      });
    }
    expect(missing).toEqual([]);
    await step(page, 'what the network is for decides which there are', async () => {
      await page.getByRole('tab', { name: 'Settings', exact: true }).click();
      await expect(page.getByRole('radio', { name: 'Office' })).toBeChecked();
      await comeBack(page);
    });
  });
});
