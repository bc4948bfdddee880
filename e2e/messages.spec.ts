import { expect, type Page } from '@playwright/test';
import { begin, field, newAccount, open, openTab, phone, press, restart, signIn, step, test } from './road';

const message = (page: Page, title: string) => page.getByRole('button', { name: title });

/** Opens a push message in the phone's own list. */
const openMessage = (page: Page, extras: object) =>
  phone(page, 'happen', { name: 'notification', data: { type: 'opened', extras } });

test('requests to work with the user get an answer', async ({ page, request }) => {
  await begin(page, 'intl', await newAccount(request, 'intl'));
  await step(page, 'finds his messages', async () => {
    await openTab(page, 'Me');
    await press(page, /^Messages, \d+ new/);
    await press(page, /^Partners and staff/);
    await expect(message(page, 'Invitation to a company')).toBeVisible();
    await expect(page.getByText('From: 19900000022, Marta Lind')).toBeVisible();
  });
  await step(page, 'joins a company', async () => {
    await page.getByRole('button', { name: 'Accept' }).first().click();
    await field(page, 'Your name in the company').fill('Alex Moreno');
    await press(page, 'OK');
    await expect(page.getByText('Your name is saved')).toBeVisible();
  });
  await step(page, 'rejects a customer', async () => {
    await page.getByRole('button', { name: 'Reject' }).first().click();
    await press(page, 'OK');
    await expect(page.getByText('Rejected')).toBeVisible();
  });
  await step(page, 'decides what a service provider is to be', async () => {
    await press(page, 'Accept');
    await page.getByRole('radio', { name: 'Reseller' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Accept' }).click();
    await expect(page.getByRole('button', { name: 'Accept', exact: true })).toHaveCount(0);
  });
  await step(page, 'has read all', async () => {
    await press(page, 'Read all');
    await expect(page.getByRole('button', { name: /unread/ })).toHaveCount(0);
    await press(page, 'Back');
    await expect(page.getByRole('button', { name: /^Partners and staff/ })).not.toContainText('5');
  });
});

test('messages that could not be counted are not shown as none', async ({ page, request }) => {
  await begin(page, 'intl', await newAccount(request, 'intl'));
  await openTab(page, 'Me');
  let refused = /./;
  await page.route('**/cloud*/**', (route) => {
    const asked = `${route.request().url()} ${route.request().postData()}`;
    return refused.test(asked) ? route.fulfill({ json: { code: 500 } }) : route.fallback();
  });
  await step(page, 'hears that the cloud answers nothing', async () => {
    await press(page, /^Messages/);
    await expect(page.getByText('The messages could not be read')).toBeVisible();
  });
  await step(page, 'sees what could be counted, and that there is more', async () => {
    refused = /warnings/;
    await press(page, 'Try again');
    await expect(page.getByRole('button', { name: /^Partners and staff/ })).toBeVisible();
    await expect(page.getByText('Not all messages could be read.')).toBeVisible();
  });
  await step(page, 'sees all', async () => {
    refused = /^$/;
    await press(page, 'Try again');
    await expect(page.getByRole('button', { name: /^Alarm/ })).toBeVisible();
    await expect(page.getByText('Not all messages could be read.')).toHaveCount(0);
  });
});

test('a push message opens the page that it names', async ({ page, request, baseURL }) => {
  await begin(page, 'intl', await newAccount(request, 'intl'));
  const news = `${baseURL}/pages/news`;
  await step(page, 'opens a page inside the application', async () => {
    await openMessage(page, { openMode: 'webview', pageName: news, title: 'New access points' });
    await expect(page.getByRole('heading', { name: 'New access points' })).toBeVisible();
  });
  await step(page, 'opens a page outside', async () => {
    const [outside] = await Promise.all([
      page.waitForEvent('popup'),
      openMessage(page, { openMode: 'outer', pageName: news }),
    ]);
    expect(outside.url()).toMatch(/\/pages\/news\?userFlag=[^&]+&accountId=[^&]+&accessKey=[^&]+$/);
    await outside.close();
  });
  // From here on the application gets no messages. A request that is under way has to fail first.
  const isDeaf = page.waitForEvent('requestfailed', (question) => question.url().endsWith('/phone/happenings'));
  await page.route('**/phone/happenings', (route) => route.abort());
  await isDeaf;
  await openMessage(page, { openMode: 'local', pageName: 'UserBind' });
  const again = await restart(page);
  await step(again, 'starts the application with a message', () =>
    expect(message(again, 'Invitation to a company')).toBeVisible(),
  );
});

test('a push message waits until the user has signed in', async ({ page, request }) => {
  const account = await newAccount(request, 'default');
  await open(page, 'default');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await openMessage(page, { openMode: 'local', pageName: 'UserBind' });
  await signIn(page, account);
  await step(page, 'sees what the message is about', () =>
    expect(message(page, 'Invitation to a company')).toBeVisible(),
  );
});
