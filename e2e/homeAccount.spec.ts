import { expect, type Page } from '@playwright/test';
import { activate, codeFor, field, newMail, newNumber, open, PASSWORD, press, signIn, step, test } from './road';

const seeHome = (page: Page) => expect(page.getByRole('heading', { name: 'No router yet' })).toBeVisible();

test('homeIntl: an owner registers with his mail address and signs in', async ({ page }) => {
  const mail = newMail();
  await step(page, 'He registers', async () => {
    await open(page, 'homeIntl');
    await press(page, 'Sign in');
    await page.getByRole('link', { name: 'Register' }).click();
    await field(page, 'Email address').fill(mail);
    await field(page, 'Password').fill(PASSWORD);
    await page.getByRole('checkbox', { name: 'I accept the User Agreement' }).click();
    let mayType = true;
    await page.route('**/account/register', async (route) => {
      mayType = await field(page, 'Password').isEditable();
      await route.continue();
    });
    await press(page, 'Register');
    await expect(page.getByRole('heading', { name: 'You are registered' })).toBeVisible();
    expect(mayType, 'while it is sent').toBe(false);
  });
  await activate(page.request, mail);
  await step(page, 'He signs in', async () => {
    await press(page, 'Back');
    await signIn(page, mail);
    await seeHome(page);
  });
});

test('homeDefault: a code makes an owner his account', async ({ page }) => {
  const number = newNumber();
  await open(page, 'homeDefault');
  await press(page, 'Sign in');
  await page.getByRole('dialog', { name: 'Carrier login' }).getByText('Log in another way').click();
  await step(page, 'He gets a code', async () => {
    await field(page, 'Phone number').fill(number);
    await press(page, 'Send code');
    await field(page, 'Code from the message').fill(await codeFor(page.request, number));
  });
  await step(page, 'He agrees and is signed in', async () => {
    await press(page, 'Sign in');
    await press(page, 'I agree');
    await seeHome(page);
    await expect(page.getByText(number).first()).toBeVisible();
  });
});
