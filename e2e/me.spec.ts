import { expect } from '@playwright/test';
import {
  acknowledge,
  begin,
  codeFor,
  field,
  newAccount,
  newNumber,
  openTab,
  PASSWORD,
  press,
  step,
  test,
} from './road';

test('default: an installer changes what he signs in with', async ({ page, request }) => {
  const account = await newAccount(request, 'default');
  await begin(page, 'default', account);
  await openTab(page, 'Me');
  await page.getByRole('button', { name: 'Account and security' }).click();

  await step(page, 'links WeChat, and unlinks it', async () => {
    await page.getByRole('button', { name: 'WeChat Not linked' }).click();
    await page.getByText('Allow').click();
    await page.getByRole('button', { name: 'WeChat Alex' }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Unlink' }).click();
    await expect(page.getByRole('button', { name: 'WeChat Not linked' })).toBeVisible();
  });

  const number = newNumber();
  await page.getByRole('button', { name: `Phone number ${account}` }).click();
  const askFor = async (phone: string) => {
    await field(page, 'Number').fill(phone);
    await page.getByRole('button', { name: 'Send code' }).click();
    await expect(page.getByRole('button', { name: /^Send again/ })).toBeDisabled();
  };
  await step(page, 'mistypes the code for a new number', async () => {
    await askFor(number);
    await field(page, 'Code').fill('12345');
    await field(page, 'Code').press('Enter');
    await expect(page.getByRole('alert')).toContainText('The code is wrong');
  });
  await step(page, 'links the new number', async () => {
    await field(page, 'Code').fill(await codeFor(request, number));
    await expect(page.getByRole('alert')).toBeHidden();
    await field(page, 'Code').press('Enter');
    await expect(page.getByRole('button', { name: `Phone number ${number}` })).toBeVisible();
  });
});

test('intl: an installer sets up his account', async ({ page, request }) => {
  const account = await newAccount(request, 'intl');
  await begin(page, 'intl', account);
  await openTab(page, 'Me');
  await page.getByRole('button', { name: 'Settings' }).click();

  await step(page, 'finds his time zone', async () => {
    await page.getByRole('button', { name: /^Time zone/ }).click();
    await page.getByRole('searchbox').fill('saigon');
    await page.getByRole('searchbox').press('Enter');
    await expect(page.getByRole('button', { name: 'Time zone Ho Chi Minh' })).toBeVisible();
  });

  await step(page, 'changes his password', async () => {
    await page.getByRole('button', { name: 'Change password' }).click();
    await expect(field(page, 'Account')).toHaveValue(account);
    await page.getByRole('button', { name: 'Send code' }).click();
    await acknowledge(page, 'code');
    await field(page, 'Code').fill(await codeFor(request, account));
    await field(page, 'New password').fill(`${PASSWORD}!`);
    await field(page, 'Repeat the new password').fill(`${PASSWORD}!`);
    await field(page, 'Repeat the new password').press('Enter');
    await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
  });

  await step(page, 'goes on in Chinese', async () => {
    await page.getByRole('button', { name: 'Language English' }).click();
    await page.getByRole('radio', { name: /^简体中文/ }).click();
    await page.getByRole('button', { name: '设置' }).click();
    await expect(page.getByRole('button', { name: '时区 胡志明市' })).toBeVisible();
    await press(page, '返回');
    await page.getByRole('tab', { name: '产品', exact: true }).click();
    await expect(page.locator('iframe[src*="&lang=zh"]')).toBeVisible();
  });
});
