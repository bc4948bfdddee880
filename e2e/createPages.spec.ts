/*
 * Reads the help pages before a first project, and sets up a home router up to the handover to its
 * owner. The first test stops once the way to begin has been chosen and creates nothing. The
 * second goes the whole way from the search to the code for the owner, with the scene "Home"
 * chosen. Its steps build on one another, and the later ones all need the finished network.
 */
import { expect, type Page } from '@playwright/test';
import { begin, field, newAccount, press, step, test } from './road';

/**
 * The dialog's name is matched exactly, since a substring would also fit other dialogs that
 * mention Wi-Fi.
 */
const chooseWifi = (page: Page, ssid: string) =>
  page.getByRole('dialog', { name: 'Wi-Fi', exact: true }).getByRole('button', { name: ssid }).click();

test('intl: a newcomer reads about the ways to begin before he chooses one', async ({ page, request }) => {
  await begin(page, 'intl', await newAccount(request, 'intl'));
  await step(page, 'asks for help', async () => {
    await press(page, 'New project');
    await press(page, 'Help');
    await expect(page.getByRole('heading', { name: 'Two ways to begin' })).toBeVisible();
  });
  await step(page, 'looks for his model', async () => {
    await press(page, 'Which models?');
    // Lower case and incomplete: the search has to find KIV40 regardless of case and from a part
    // of the name.
    await page.getByRole('searchbox').fill('kiv4');
    await expect(page.getByText('KIV40')).toBeVisible();
    await press(page, 'Back');
  });
  await step(page, 'begins', async () => {
    await press(page, 'Join Wi-Fi');
    await expect(page.getByRole('button', { name: 'The devices are ready' })).toBeVisible();
  });
});

test('default: an installer sets up a home router and hands it over to its owner', async ({ page, request }) => {
  test.setTimeout(240000);
  const name = 'Rosewood 7';
  await begin(page, 'default', await newAccount(request, 'default'));
  await step(page, 'finds the new router', async () => {
    await press(page, 'New project');
    await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
    await press(page, 'The devices are ready');
    await press(page, 'Add another');
    await chooseWifi(page, '@Tolvar-m2B90');
    await expect(page.getByRole('heading', { name: /^\d+ devices? found$/ })).toBeVisible({ timeout: 60000 });
  });
  await step(page, 'names the project', async () => {
    await press(page, 'Set up');
    await field(page, 'Project name').fill(name);
    await field(page, 'Password of the devices').fill('Rosewood-2026');
    await page.getByRole('button', { name: /^Scene/ }).click();
    await page.getByRole('dialog').getByText('Home', { exact: true }).click();
    await press(page, 'OK');
    // The form may end the questions here or lead to another step, and its button is called Create
    // or Next accordingly. The pattern is anchored so that no longer name fits.
    await page.getByRole('button', { name: /^(Next|Create)$/ }).click();
  });
  await step(page, 'reads how quick he was', async () => {
    const create = page.getByRole('button', { name: 'Create', exact: true });
    // If Next was pressed before, Create may still be due. `isVisible` answers at once instead of
    // waiting, so a page without the button simply goes on to the result.
    if (await create.isVisible()) await create.click();
    // The dialog's name goes on with the time taken, which differs from run to run, so the pattern
    // stops before it.
    await expect(page.getByRole('dialog', { name: /^Set up in / })).toContainText('Quicker than', {
      timeout: 120000,
    });
  });
  await step(page, 'sees it created', async () => {
    await press(page, 'Got it');
    await expect(page.getByRole('heading', { name: `${name} is set up` })).toBeVisible();
  });
  await step(page, 'shows the owner a code', async () => {
    await page.getByRole('button', { name: /^Hand over to the owner/ }).click();
    await expect(page.getByRole('img', { name: 'Hand over to the owner' })).toBeVisible();
  });
  await step(page, 'sends it by WeChat', async () => {
    await press(page, 'Send by WeChat');
    // The press before opens a choice of where to send; this one picks the chat, whose dialog is
    // then found by its own name.
    await press(page, 'WeChat');
    const chat = page.getByRole('dialog', { name: 'WeChat: Chat' });
    await chat.getByRole('button', { name: 'Send' }).click();
    // The chat has to be gone before the next step can reach the buttons of the page again.
    await expect(chat).toBeHidden();
  });
  await step(page, 'goes on to the Wi-Fi of a home', async () => {
    await press(page, 'Name the Wi-Fi');
    await expect(page.getByText('Main Wi-Fi')).toBeVisible();
  });
});
