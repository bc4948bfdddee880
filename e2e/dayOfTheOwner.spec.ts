import { randomInt } from 'node:crypto';
import { type Browser, expect, type Page } from '@playwright/test';
import { begin, field, isolatedWorld, newAccount, openTab, phone, press, project, step, test } from './road';

const sim = isolatedWorld();

const answer = (page: Page, name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();
const newPhone = async (browser: Browser) => (await browser.newContext({ baseURL: sim.url })).newPage();
const share = async (page: Page, name: string) => {
  await page.getByRole('button', { name: `More about ${name}` }).click();
  await page.getByRole('menuitem', { name: 'Share' }).click();
};

test('intl: the owner of a small company wins a hotel and finds a distributor', async ({ browser }) => {
  const page = await newPhone(browser);
  await begin(page, 'intl', await newAccount(page.request, 'intl'));

  await step(page, 'makes a quote', async () => {
    await openTab(page, 'Me');
    await press(page, 'Quotes');
    await press(page, 'Hotel');
    await page.getByRole('menuitem', { name: /^Take a ready-made quote/ }).click();
    await page.getByRole('menuitem', { name: 'Budget hotel' }).click();
    await field(page, 'Name').fill('Seaview');
    await press(page, 'Make the quote');
    await expect(page.getByRole('heading', { name: 'Seaview' })).toBeVisible();
  });
  await step(page, 'changes it', async () => {
    await press(page, 'Change');
    await press(page, 'Change: Lobby');
    await field(page, 'How many devices').fill('2');
    await press(page, 'Save');
    await press(page, 'Save');
    await expect(page.getByText('× 2')).toBeVisible();
  });
  await step(page, 'sends it', async () => {
    await press(page, 'Share');
    await press(page, 'WeChat');
    await press(page, 'Send');
    await press(page, 'Back');
    await expect(page.getByRole('button', { name: /^Seaview/ })).toBeVisible();
    await press(page, 'Back');
  });
  await step(page, 'begins the project with its first device', async () => {
    await openTab(page, 'Projects');
    await press(page, 'New project');
    await press(page, /^Scan a code/);
    await phone(page, 'camera', { show: `KIV24;SN:G1R${randomInt(1e9, 1e10)};MAC:0E8C40ABCDEF` });
    await press(page, 'Begin a project with it');
    await field(page, 'Project name').fill('Seaview');
    await press(page, 'Create');
    await press(page, 'Open the project');
    await expect(page.getByRole('button', { name: /^Devices online 0\/1/ })).toBeVisible();
  });
  await step(page, 'is home again with one step', async () => {
    await press(page, 'Back');
    await expect(project(page, 'Seaview')).toBeVisible();
  });
  await step(page, 'makes a company and asks a distributor to supply it', async () => {
    await openTab(page, 'Me');
    await press(page, /^Company Create/);
    await field(page, 'Company name').fill('Lakeside Networks');
    await press(page, 'Create company');
    await press(page, 'Choose a provider');
    await press(page, /Choose a distributor/);
    await page.getByRole('searchbox').last().fill('merid');
    await page.getByRole('radio', { name: /^Meridian/ }).click();
    await press(page, /Choose a contact/);
    await page.getByRole('radio', { name: /^rina/ }).click();
    await press(page, 'Send request');
    await expect(page.getByText('Request sent')).toBeVisible();
  });
});

test('intl: the owner keeps his projects when an employee leaves', async ({ browser }) => {
  const [page, otherPage] = [await newPhone(browser), await newPhone(browser)];
  const [owner, employee] = [
    await newAccount(page.request, 'intl', ['Seaview']),
    await newAccount(page.request, 'intl'),
  ];
  await Promise.all([begin(page, 'intl', owner), begin(otherPage, 'intl', employee)]);

  await step(page, 'makes a company and invites an employee', async () => {
    await openTab(page, 'Me');
    await press(page, /^Company Create/);
    await field(page, 'Company name').fill('Lakeside Networks');
    await press(page, 'Create company');
    await expect(page.getByRole('heading', { name: 'Company created' }).last()).toBeVisible();
    await press(page, 'Back');
    await press(page, /^Lakeside Networks/);
    await press(page, 'Manage staff');
    await press(page, 'Invite somebody');
    await field(page, 'Account').fill(employee);
    await press(page, 'Send invitation');
    await expect(page.getByText('Invitation sent')).toBeVisible();
  });
  await step(otherPage, 'the employee accepts', async () => {
    await openTab(otherPage, 'Me');
    await press(otherPage, /^Messages, \d+ new/);
    await press(otherPage, /^Partners and staff/);
    await otherPage.getByRole('button', { name: 'Accept' }).first().click();
    await field(otherPage, 'Your name in the company').fill('Mina Roth');
    await press(otherPage, 'OK');
    await expect(otherPage.getByText('Your name is saved')).toBeVisible();
  });
  await step(page, 'gives him the hotel', async () => {
    for (let open = 0; open < 3; open++) await press(page, 'Back');
    await openTab(page, 'Projects');
    await share(page, 'Seaview');
    await press(page, 'Invite somebody');
    await press(page, 'Copy');
    await expect(page.getByText('Copied')).toBeVisible();
  });
  const { text } = await phone(page, 'clipboard');
  await step(otherPage, 'the employee takes it over', async () => {
    await phone(otherPage, 'clipboard', { text });
    await otherPage.reload();
    await press(otherPage, 'Accept the project');
    await expect(project(otherPage, 'Seaview')).toBeVisible();
  });

  await step(page, 'lets the employee go', async () => {
    await press(page, 'Back');
    await press(page, 'Back');
    await openTab(page, 'Me');
    await press(page, /^Lakeside Networks/);
    await press(page, 'Manage staff');
    await press(page, /Mina Roth/);
    await press(page, 'Remove from the company');
    await expect(page.getByRole('alertdialog')).toContainText(/Your projects stay with you.*own projects leave too/);
    await answer(page, 'Remove');
    await expect(page.getByRole('button', { name: /Mina Roth/ })).toBeHidden();
  });
  await step(page, 'still has the hotel, and ends its sharing', async () => {
    await press(page, 'Back');
    await press(page, 'Back');
    await openTab(page, 'Projects');
    await share(page, 'Seaview');
    await press(page, new RegExp(employee));
    await press(page, 'Stop sharing');
    await answer(page, 'Stop sharing');
    await expect(page.getByText('Not shared with anybody')).toBeVisible();
  });
});
