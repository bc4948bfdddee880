import { expect, type Page } from '@playwright/test';
import { begin, field, newAccount, openTab, press, step, test } from './road';

const askFor = async (page: Page, place: string, grade: string, name: string) => {
  await press(page, place);
  await page.getByRole('menuitem', { name: /^Take a ready-made quote/ }).click();
  await page.getByRole('menuitem', { name: grade }).click();
  await field(page, 'Name').fill(name);
  await press(page, 'Make the quote');
};

/** Holds back the cloud's next quote until the returned function is called. */
const holdBack = async (page: Page) => {
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/getClassicSchemeV4**', (asked) => answered.then(() => asked.continue()), { times: 1 });
  return answer;
};

test('two quotes at once, while the cloud takes its time', async ({ page, request }) => {
  await begin(page, 'intl', await newAccount(request, 'intl'));
  await openTab(page, 'Me');
  await press(page, 'Quotes');
  const answer = await holdBack(page);
  await step(page, 'asks for a hotel and goes back', async () => {
    await askFor(page, 'Hotel', 'Budget hotel', 'Seaview');
    await press(page, 'Back to my answers');
    await press(page, 'Back');
  });
  await step(page, 'asks for an office and gets it', async () => {
    await askFor(page, 'Office', 'Small team', 'Desks');
    await expect(page.getByRole('heading', { name: 'Desks' })).toBeVisible();
  });
  await step(page, 'hears of the hotel', async () => {
    answer();
    await expect(page.getByText('The quote “Seaview” is ready')).toBeVisible();
    await press(page, 'Open it');
    await expect(page.getByRole('heading', { name: 'Seaview' })).toBeVisible();
  });
});

test('another name while the cloud makes the quote', async ({ page, request }) => {
  await begin(page, 'intl', await newAccount(request, 'intl'));
  await openTab(page, 'Me');
  await press(page, 'Quotes');
  const answer = await holdBack(page);
  await askFor(page, 'Hotel', 'Budget hotel', 'Seaview');
  await press(page, 'Back to my answers');
  await field(page, 'Name').fill('Harbour');
  answer();
  await expect(page.getByText('The quote “Seaview” is ready')).toBeVisible();
  await press(page, 'Not now');
  await press(page, 'Make the quote');
  await expect(page.getByRole('heading', { name: 'Harbour' })).toBeVisible();
});
