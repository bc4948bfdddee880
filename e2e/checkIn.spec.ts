import { expect, test } from '@playwright/test';
import { acknowledge, begin, field, newAccount, openTab, press, secondPhone, step } from './road';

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

  const other = await secondPhone(browser);
  await begin(other, 'intl', visitor);
  await openTab(other, 'Me');
  await press(other, 'Check in to an event');
  await step(other, 'mistypes the code', async () => {
    await field(other, 'Event code').fill('NOBODY');
    await press(other, 'Check in');
    await acknowledge(other, 'No event has this code');
  });
  await step(other, 'scans it', async () => {
    await press(other, 'Scan the code');
    await field(other, 'Text of a QR code').fill(code);
    await field(other, 'Text of a QR code').press('Enter');
    await expect(field(other, 'Event code')).toHaveValue(code);
    await press(other, 'Check in');
    await expect(other.getByRole('heading', { name: 'A few questions' })).toBeVisible();
  });
  await step(other, 'forgets an answer', async () => {
    await field(other, 'Your company').fill('Lakeside Cabling');
    await field(other, 'Your name').fill('Mina Roth');
    await press(other, /^What do you install most\?/);
    await other.getByRole('menuitem', { name: 'Hotels' }).click();
    await other.getByRole('radio', { name: 'Just right' }).click();
    await press(other, 'Check in');
    await expect(other.getByText('Answer the questions with a star first.')).toBeVisible();
    await expect(other.getByText('Required')).toHaveCount(1);
  });
  await step(other, 'is checked in', async () => {
    await other.getByRole('radio', { name: '5' }).click();
    await press(other, 'Check in');
    await expect(other.getByRole('heading', { name: 'You are checked in' })).toBeVisible();
    await expect(other.getByText(title)).toBeVisible();
  });
  await step(other, 'finds the event among his check-ins', async () => {
    await press(other, 'Done');
    await expect(field(other, 'Event code')).toHaveValue('');
    await expect(other.getByRole('button', { name: title })).toBeVisible();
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
