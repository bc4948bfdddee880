import { type APIRequestContext, expect, type Page } from '@playwright/test';
import {
  acknowledge,
  answer,
  begin,
  expireLogins,
  field,
  newAccount,
  openTab,
  press,
  restart,
  signIn,
  step,
  test,
} from './road';

const asked = (page: Page, question: string) => expect(page.getByRole('heading', { name: question })).toBeVisible();

/** Returns the sum of the numbers on the quote's page, which the customer reads. */
const piecesIn = async (request: APIRequestContext, id?: string) => {
  const text = await (await request.get(`/pages/quotes/${id}`)).text();
  return [...text.matchAll(/<em[^>]*>(\d+)</g)].reduce((sum, [, num]) => sum + Number(num), 0);
};

test('a quote for a small hotel, made beside the customer', async ({ page: phone, request }) => {
  let page = phone;
  const account = await newAccount(request, 'intl');
  await begin(page, 'intl', account);
  const openQuotes = async () => {
    await openTab(page, 'Me');
    await press(page, 'Quotes');
  };
  await openQuotes();

  await step(page, 'says what it is for', async () => {
    await press(page, 'Hotel');
    await page.getByRole('menuitem', { name: /^Answer a few questions/ }).click();
    await asked(page, 'Which rooms need Wi-\u2060Fi?');
  });
  await step(page, 'tells of the rooms', async () => {
    await field(page, 'Guest rooms: How many').fill('0');
    await press(page, 'Next');
    await acknowledge(page, 'Guest rooms');
    await field(page, 'Guest rooms: How many').fill('24');
    await page.getByRole('checkbox', { name: 'Meeting rooms' }).click();
    await press(page, 'Next');
    await asked(page, 'How should the rooms be cabled?');
  });
  page = await restart(page);
  await step(page, 'goes on where the phone rang', async () => {
    await openQuotes();
    await press(page, 'Go on');
    await asked(page, 'How should the rooms be cabled?');
    await page.getByRole('button', { name: 'Back', exact: true }).last().click();
    await expect(field(page, 'Guest rooms: How many')).toHaveValue('24');
    await press(page, 'Next');
    await press(page, 'Next');
    await asked(page, 'What should the quote be called?');
  });
  await step(page, 'gives it a name', async () => {
    await field(page, 'Name').fill('Peñón, 2nd floor');
    // The cloud has signed him out meanwhile.
    await expireLogins(request, account);
    await press(page, 'Make the quote');
    await answer(page, 'Sign in');
    await signIn(page, account);
    // He looks at his answers while the cloud makes it.
    await page.route(/calculatorV4/, async (making) => {
      await press(page, 'Back to my answers');
      await press(page, 'Back');
      await asked(page, 'How should the rooms be cabled?');
      await making.continue();
    });
    await press(page, 'Make the quote');
    await asked(page, 'Peñón, 2nd floor');
    await expect(page.getByText('Total of 29 pieces')).toBeVisible();
  });
  await step(page, 'gives the lobby one more access point', async () => {
    await press(page, 'Change');
    await press(page, 'Change: Lobby');
    await field(page, 'How many devices').fill('0');
    await press(page, 'Save');
    await expect(page.getByText('Enter at least 1.')).toBeVisible();
    await field(page, 'How many devices').fill('2');
    await press(page, 'Back');
    await answer(page, 'Cancel');
    await press(page, 'Save');
    await expect(page.getByText('KIV40 × 2')).toBeVisible();
    await expireLogins(request, account);
    await press(page, 'Save');
    await answer(page, 'Sign in');
    await signIn(page, account);
    await press(page, 'Save');
    await expect(page.getByText('Total of 30 pieces')).toBeVisible();
  });
  await step(page, 'sends it', async () => {
    await press(page, 'Share');
    await press(page, 'WeChat');
    const chat = page.getByRole('dialog', { name: 'WeChat: Chat' });
    const id = /quotes\/(\d+)\.xlsx/.exec(await chat.innerText())?.[1];
    expect(await piecesIn(request, id)).toBe(30);
    await press(page, 'Send');
  });
  await step(page, 'goes back to his answers, and finds it again', async () => {
    await press(page, 'Back');
    await asked(page, 'How should the rooms be cabled?');
    await press(page, 'Back');
    await press(page, 'Back');
    await page.getByRole('tab', { name: 'My quotes' }).click();
    await press(page, /^Peñón/);
    await expect(page.getByText('Total of 30 pieces')).toBeVisible();
  });
});

test('default: what a quote costs, and what is left of it', async ({ page, request }) => {
  await begin(page, 'default', await newAccount(request, 'default'));
  await step(page, 'takes a ready-made one', async () => {
    await openTab(page, 'Quotes');
    await page.frameLocator('iframe').last().getByText('Make a quote').click();
    await press(page, 'Begin');
    await press(page, 'Hotel');
    await page.getByRole('menuitem', { name: /^Take a ready-made quote/ }).click();
    await page.getByRole('menuitem', { name: 'Budget hotel' }).click();
    await field(page, 'Name').fill('Harbour');
    await press(page, 'Make the quote');
    await press(page, 'Show prices');
    await asked(page, 'Harbour');
  });
  await step(page, 'adds what he brings himself', async () => {
    await press(page, 'Change');
    await press(page, 'Add something of your own');
    await field(page, 'What is it?').fill('Installation');
    await field(page, 'Counted in').fill('hour');
    await field(page, 'Price of one').fill('100');
    await press(page, 'Save');
    await press(page, 'Save');
    await expect(page.getByText('￥100 / hour × 1')).toBeVisible();
  });
  await step(page, 'asks for a better price', async () => {
    const total = page.getByText(/^￥[\d,]+$/).last();
    const sum = async () => Number((await total.innerText()).replace(/[￥,]/g, ''));
    const before = await sum();
    await press(page, 'Prices and profit');
    await field(page, 'Installation: Price').fill('');
    await press(page, 'Save');
    await expect(page.getByRole('alert')).toContainText('Enter a number');
    await field(page, 'Installation: Price').fill('250');
    // The form is locked while it is saved.
    await page.route(/updateV4/, async (save) => {
      await page.getByRole('dialog', { name: 'Saving…' }).waitFor();
      await save.continue();
    });
    await press(page, 'Save');
    await expect(page.getByText('￥250 / hour × 1')).toBeVisible();
    expect(await sum()).toBe(before + 150);
  });
  await step(page, 'sends the spreadsheet', async () => {
    await press(page, 'Send Excel');
    await press(page, 'Without formulas');
    await press(page, 'WeChat');
    await expect(page.getByRole('dialog', { name: 'WeChat: Chat' })).toContainText(/Harbour_\d{8}_\d{6}\.xlsx/);
    await press(page, 'Send');
  });
});
