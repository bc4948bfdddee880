import { expect, type Page } from '@playwright/test';
import { begin, isolatedWorld, openTool, press, project, step, test } from './road';

const SITE = 'Maple Street Office';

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

const toolNames = async (page: Page) => {
  await press(page, 'All tools');
  const panel = page.getByRole('dialog', { name: 'All tools' });
  // The last card is drawn once the panel is open.
  await expect(panel.getByRole('heading', { name: 'Map' })).toBeAttached();
  const names = await panel.getByRole('button').allTextContents();
  await panel.getByRole('button', { name: 'Close' }).click();
  return names.filter(Boolean);
};

/** What the header in front says. A question that is just closing lies over it, empty. */
const titleOf = (page: Page) =>
  page.evaluate(() => document.elementsFromPoint(70, 18).find((part) => part.textContent)?.textContent ?? '');

/** Closes the dialogs and screens that a tool has opened, until the network's page is in front again. */
const comeBack = async (page: Page) => {
  const questions = page.getByRole('alertdialog').or(page.getByRole('dialog'));
  const answers = /^(Cancel|Not now|Later|Next time|OK|Got it|Close)$/;
  for (let tries = 0; tries < 8; tries++) {
    if (await questions.count()) {
      // The panel of all tools is below what a tool asks.
      const question = await questions.last().elementHandle();
      await questions.last().getByRole('button', { name: answers }).first().click();
      await question?.waitForElementState('hidden');
      continue;
    }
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
      const names = await toolNames(page);
      expect(names.length).toBeGreaterThan(30);
      const missing: string[] = [];
      for (const name of names) {
        await step(page, name, async () => {
          await openTool(page, name);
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
