import { expect } from '@playwright/test';
import { acknowledge, begin, field, newAccount, openTab, press, secondPhone, step, test } from './road';

test('intl: a visitor checks in to an event, and its organiser sees him', async ({ page, browser, request }) => {
  const visitor = await newAccount(request, 'intl');
  // Only distributors hold events.
  await begin(page, 'intl', 'rina@example.com', 'Network-2026');
  await openTab(page, 'Me');
  await page.getByRole('tab', { name: 'Company' }).click();
  const title = `Cables that last ${Date.now()}`;
  let code = '';
  await step(page, 'plans an event', async () => {
    await press(page, /^Workshops/);
    await field(page, 'Title').fill(title);
    await field(page, 'Description').fill('For everybody who pulls them.');
    await press(page, 'Create event');
    await expect(page.getByRole('img', { name: /code/i })).toBeVisible();
    code = /Event code:? (\w+)/.exec(await page.locator('body').innerText())?.[1] ?? '';
    expect(code).not.toBe('');
  });

  const otherPage = await secondPhone(browser);
  await begin(otherPage, 'intl', visitor);
  await openTab(otherPage, 'Me');
  await press(otherPage, 'Check in to an event');
  await step(otherPage, 'mistypes the code', async () => {
    await field(otherPage, 'Event code').fill('NOBODY');
    await press(otherPage, 'Check in');
    await acknowledge(otherPage, 'No event has this code');
  });
  await step(otherPage, 'scans it', async () => {
    await press(otherPage, 'Scan the code');
    await field(otherPage, 'Text of a QR code').fill(code);
    await field(otherPage, 'Text of a QR code').press('Enter');
    await expect(field(otherPage, 'Event code')).toHaveValue(code);
    await press(otherPage, 'Check in');
    await expect(otherPage.getByRole('heading', { name: 'A few questions' })).toBeVisible();
  });
  await step(otherPage, 'forgets an answer', async () => {
    await field(otherPage, 'Your company').fill('Lakeside Cabling');
    await field(otherPage, 'Your name').fill('Mina Roth');
    await press(otherPage, /^What do you install most\?/);
    await otherPage.getByRole('menuitem', { name: 'Hotels' }).click();
    await otherPage.getByRole('radio', { name: 'Just right' }).click();
    await press(otherPage, 'Check in');
    await expect(otherPage.getByText('Answer the questions with a star first.')).toBeVisible();
    await expect(otherPage.getByText('Required')).toHaveCount(1);
  });
  await step(otherPage, 'is checked in', async () => {
    await otherPage.getByRole('radio', { name: '5' }).click();
    await press(otherPage, 'Check in');
    await expect(otherPage.getByRole('heading', { name: 'You are checked in' })).toBeVisible();
    await expect(otherPage.getByText(title).last()).toBeVisible();
  });
  await step(otherPage, 'finds the event among his check-ins', async () => {
    await press(otherPage, 'Done');
    await expect(field(otherPage, 'Event code')).toHaveValue('');
    await expect(otherPage.getByRole('button', { name: title })).toBeVisible();
  });

  await step(page, 'the organiser sees who came', async () => {
    await press(page, 'Back');
    await press(page, /^Workshops/);
    await press(page, 'My workshops');
    await press(page, new RegExp(`^${title}`));
    await press(page, /^Attendance 1/);
    await page.getByRole('tab', { name: /^Attendance/ }).click();
    await expect(page.getByText(visitor)).toBeVisible();
  });
});
