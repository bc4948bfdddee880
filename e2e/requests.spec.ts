import { expect, type Page } from '@playwright/test';
import { begin, field, newAccount, openTab, press, secondPhone, step, test } from './road';

const answer = (page: Page, name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();

const openRequests = async (page: Page) => {
  await openTab(page, 'Me');
  await press(page, /^Messages, \d+ new/);
  await press(page, /^Partners and staff/);
};

test('intl: an installer asks to join a company, and its manager takes him in', async ({ page, browser, request }) => {
  const manager = await newAccount(request, 'intl');
  const applicant = await newAccount(request, 'intl');
  const otherPage = await secondPhone(browser);
  await begin(otherPage, 'intl', manager);
  await openTab(otherPage, 'Me');
  await press(otherPage, /^Company Create/);
  await field(otherPage, 'Company name').fill('Northlight Networks');
  await press(otherPage, 'Create company');
  await expect(otherPage.getByRole('heading', { name: 'Company created' }).last()).toBeVisible();
  await press(otherPage, 'Back');

  await begin(page, 'intl', applicant);
  await openTab(page, 'Me');
  await press(page, 'Join a company');
  await step(page, 'mistypes the address', async () => {
    await field(page, "Approver's account").fill('northlight');
    await press(page, 'Send request');
    await expect(page.getByRole('alert')).toContainText('name@example.com');
  });
  await step(page, 'asks the manager', async () => {
    await field(page, "Approver's account").fill(manager);
    await press(page, 'Send request');
    await expect(page.getByText(/^Request sent/)).toBeVisible();
  });
  await step(page, 'withdraws the request', async () => {
    await press(page, 'Join a company');
    await expect(page.getByText(`Approver's account: ${manager}`)).toBeVisible();
    await press(page, 'Withdraw request');
    await answer(page, 'Withdraw request');
    await expect(page.getByText('Request withdrawn')).toBeVisible();
  });
  await step(page, 'asks again after all', async () => {
    await press(page, 'Join a company');
    await field(page, "Approver's account").fill(manager);
    await press(page, 'Send request');
    await expect(page.getByText(/^Request sent/)).toBeVisible();
  });
  await step(page, 'makes no company of his own meanwhile', async () => {
    await press(page, /^Company Create/);
    await expect(page.getByText(/^Your request to join a company is waiting/)).toBeVisible();
  });
  await step(otherPage, 'the manager agrees', async () => {
    await openRequests(otherPage);
    await otherPage.getByRole('button', { name: 'Accept' }).first().click();
    await expect(otherPage.getByText('Accepted', { exact: true }).first()).toBeVisible();
  });
  await step(page, 'belongs to the company', async () => {
    await press(page, 'Join a company');
    await expect(field(page, "Approver's account")).toBeVisible();
    await press(page, 'Back');
    await expect(page.getByRole('button', { name: /^Northlight Networks/ })).toBeVisible();
  });
});

test('intl: an installer wins a service provider', async ({ page, browser, request }) => {
  const installer = await newAccount(request, 'intl');
  await begin(page, 'intl', installer);
  await openTab(page, 'Me');
  await press(page, /^Company Create/);
  await field(page, 'Company name').fill('Harbour Installations');
  await press(page, 'Create company');
  await press(page, 'Choose a provider');
  await step(page, 'chooses a distributor', async () => {
    await press(page, /Choose a distributor/);
    await page.getByRole('searchbox').fill('merid');
    await page.getByRole('radio', { name: /^Meridian/ }).click();
    await press(page, /Choose a contact/);
    await page.getByRole('radio', { name: /^rina/ }).click();
    await press(page, 'Send request');
    await expect(page.getByText('Request sent')).toBeVisible();
  });
  const provider = await secondPhone(browser);
  await begin(provider, 'intl', 'rina@example.com', 'Network-2026');
  await step(provider, 'the provider accepts', async () => {
    await openRequests(provider);
    const message = provider.getByText(`From: ${installer}`);
    await message.locator('xpath=following::*[normalize-space()="Accept"][1]').click();
    await expect(provider.getByText('Accepted', { exact: true }).first()).toBeVisible();
  });
  await step(page, 'sees him, and later does without him', async () => {
    await press(page, /^Harbour Installations/);
    await press(page, 'Service provider');
    await expect(page.getByText('Your service provider')).toBeVisible();
    await press(page, 'End partnership');
    await answer(page, 'End partnership');
    await expect(page.getByText('Partnership ended')).toBeVisible();
  });
});

test('intl: an installer becomes a sub-account of a partner', async ({ page, browser, request }) => {
  const installer = await newAccount(request, 'intl');
  await begin(page, 'intl', installer);
  const openProgramme = async (who: Page, name: string) => {
    await openTab(who, 'Me');
    await press(who, 'Partner programme');
    await press(who, name);
  };
  await openProgramme(page, 'Become a sub-account');
  await step(page, 'applies to somebody who manages no partner', async () => {
    await field(page, 'Manager account').fill('employee@example.com');
    await press(page, 'Bind');
    await expect(page.getByRole('alert')).toContainText('Nobody manages a partner');
  });
  await step(page, 'applies to the partner', async () => {
    await field(page, 'Manager account').fill('colleague@example.com');
    await field(page, 'Reason').fill('I look after your customers in the south.');
    await press(page, 'Bind');
    await expect(page.getByText('Waiting for an answer')).toBeVisible();
  });

  const partner = await secondPhone(browser);
  await begin(partner, 'intl', 'colleague@example.com', 'Network-2026');
  await openProgramme(partner, 'Sub-accounts');
  await step(partner, 'the partner approves', async () => {
    await press(partner, new RegExp(`^${installer.split('@')[0]}`));
    await expect(partner.getByText('I look after your customers in the south.')).toBeVisible();
    await press(partner, 'Approve');
    await answer(partner, 'OK');
    await expect(partner.getByText('The account belongs to your company now')).toBeVisible();
  });
  await step(partner, 'could apply to another partner himself', async () => {
    await press(partner, 'Back');
    await press(partner, 'Become a sub-account');
    await expect(partner.getByRole('heading', { name: 'Become a sub-account' })).toBeVisible();
    await expect(field(partner, 'Manager account')).toBeVisible();
  });
  await step(page, 'belongs to the partner', async () => {
    await press(page, 'Back');
    await press(page, 'Sub-account');
    await expect(page.getByText('You belong to this partner')).toBeVisible();
  });
});
