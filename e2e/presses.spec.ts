import { expect, type Page } from '@playwright/test';
import { answer, begin, field, newAccount, openTab, openTool, press, project, step, test } from './road';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last();
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });

test('a double press on a project, and on “Back”, opens or closes one page', async ({ page }) => {
  await begin(page, 'intl', 'installer@example.com', 'Network-2026');
  await step(page, 'opens the question how to manage a project', async () => {
    await project(page, 'Maple Street Office').dblclick();
    await press(page, /^Manage through the cloud/);
  });
  await step(page, 'goes back from a tool to the project', async () => {
    await openTool(page, 'Wi-Fi');
    await expect(heading(page, 'Wi-Fi')).toBeVisible();
    await button(page, 'Back').dblclick();
    await expect(heading(page, 'Wi-Fi')).toBeHidden();
    await expect(button(page, 'All tools')).toBeVisible();
    // Nor does it select texts of the page.
    expect(await page.evaluate(() => `${getSelection()}`)).toBe('');
  });
});

test('a double press on “Next”, on the bin of a row, and on “Save” does its work once', async ({ page, request }) => {
  await begin(page, 'intl', await newAccount(request, 'intl'));
  await openTab(page, 'Me');
  await press(page, 'Quotes');
  await press(page, 'Hotel');
  await page.getByRole('menuitem', { name: /^Answer a few questions/ }).click();
  await step(page, 'goes through the questions one by one', async () => {
    await button(page, 'Next').dblclick();
    await expect(heading(page, 'How should the rooms be cabled?')).toBeVisible();
    await button(page, 'Next').dblclick();
    await expect(heading(page, 'What should the quote be called?')).toBeVisible();
    await field(page, 'Name').fill('Harbour');
    await button(page, 'Make the quote').dblclick();
    await expect(heading(page, 'Harbour')).toBeVisible();
  });
  await step(page, 'deletes one row', async () => {
    await press(page, 'Change');
    const bins = page.getByRole('button', { name: /^Delete: / });
    await expect(bins).not.toHaveCount(0);
    const count = await bins.count();
    await bins.first().dblclick();
    await answer(page, 'Delete');
    await expect(bins).toHaveCount(count - 1);
  });
  await step(page, 'saves it, and stays at the quote', async () => {
    await button(page, 'Save').dblclick();
    await expect(heading(page, 'Harbour')).toBeVisible();
    await press(page, 'Back');
    await expect(heading(page, 'Quotes')).toBeVisible();
  });
});
