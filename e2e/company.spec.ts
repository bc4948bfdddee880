/*
 * Follows a company from its creation to its end with two accounts on two pages, and checks in a
 * second test how province and city are kept. In the long test the owner's page and the friend's
 * page take turns: an invitation sent on one is accepted on the other, and a handover on the first
 * gives the second the right to dissolve. The pages share nothing but what the service stores, and
 * both stay open throughout. A step therefore starts where its own page was last left, which
 * explains the presses of Back at the start of many steps.
 */
import { expect, type Page } from '@playwright/test';
import { begin, field, newAccount, openTab, press, secondPhone, step, test } from './road';

/**
 * Looks inside the confirmation alone, because names match as substrings: "Leave" would also fit
 * the "Leave company" button of the page behind it.
 */
const answer = (page: Page, name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();

test('intl: an installer makes a company, wins people for it and hands it over', async ({ page, browser, request }) => {
  const owner = await newAccount(request, 'intl');
  const friend = await newAccount(request, 'intl');
  await begin(page, 'intl', owner);
  await openTab(page, 'Me');
  await step(page, 'makes a company', async () => {
    await press(page, /^Company Create/);
    await field(page, 'Company name').fill('Lakeside Networks');
    await field(page, /phone/i).fill('+1 (555) 010-0199');
    await press(page, 'Create company');
    await expect(page.getByRole('heading', { name: 'Company created' }).last()).toBeVisible();
  });
  await press(page, 'Back');
  await press(page, /^Lakeside Networks/);
  await press(page, 'Manage staff');
  await press(page, 'Invite somebody');
  await step(page, 'mistypes whom he invites', async () => {
    await field(page, 'Account').fill('nobody@example.com');
    await press(page, 'Send invitation');
    // The failed attempt leaves the form open, so the next step can type the right account into
    // the same field.
    await expect(page.getByRole('alert')).toContainText('Nobody has registered');
  });
  await step(page, 'invites a friend', async () => {
    await field(page, 'Account').fill(friend);
    await press(page, 'Send invitation');
    await expect(page.getByText('Invitation sent')).toBeVisible();
    await expect(field(page, 'Account')).toHaveValue('');
  });

  // The friend signs in after the invitation has been sent, so the message is already waiting.
  // This page is used again at the very end.
  const otherPage = await secondPhone(browser);
  await begin(otherPage, 'intl', friend);
  await step(otherPage, 'the friend accepts', async () => {
    await openTab(otherPage, 'Me');
    await press(otherPage, /^Messages, \d+ new/);
    await press(otherPage, /^Partners and staff/);
    await expect(otherPage.getByText(/Lakeside Networks/)).toBeVisible();
    await otherPage.getByRole('button', { name: 'Accept' }).first().click();
    // The name typed here is how the owner later finds the friend in the staff list and in the
    // handover.
    await field(otherPage, 'Your name in the company').fill('Mina Roth');
    await press(otherPage, 'OK');
    await expect(otherPage.getByText('Your name is saved')).toBeVisible();
  });
  await step(otherPage, 'the friend thinks twice before joining another one', async () => {
    // The invitation accepted above no longer offers the button, so the first one left belongs to
    // another company. Cancelling matters: the steps below need the friend to stay in the first
    // company.
    await otherPage.getByRole('button', { name: 'Accept' }).first().click();
    await expect(otherPage.getByRole('alertdialog')).toContainText('You are in “Lakeside Networks”');
    await answer(otherPage, 'Cancel');
  });

  await step(page, 'makes the friend a manager', async () => {
    // This page still shows the invitation form. Two steps back and a new entry into the staff
    // list lead to the member who has joined meanwhile.
    await press(page, 'Back');
    await press(page, 'Back');
    await press(page, 'Manage staff');
    await press(page, /Mina Roth/);
    // The button's name holds the label and the current value, so this press also checks that a
    // new member starts as an employee.
    await press(page, 'Permission Employee');
    await page.getByRole('radio', { name: 'Manager' }).click();
    await press(page, 'OK');
    await expect(page.getByRole('button', { name: 'Permission Manager' })).toBeVisible();
  });
  await step(page, 'notes what the friend does', async () => {
    await press(page, /^Note/);
    await field(page, 'Note').fill('Schools');
    await press(page, 'Save');
    await expect(page.getByRole('button', { name: 'Note Schools' })).toBeVisible();
  });
  await step(page, 'hands the company over', async () => {
    await press(page, 'Back');
    await press(page, 'Back');
    await press(page, 'Hand company over');
    await press(page, 'Mina Roth: Hand over');
    await answer(page, 'Hand over');
    // The chance to leave shows that the account no longer owns the company. Leaving comes after
    // the handover, and the friend's dissolving after both.
    await expect(page.getByRole('button', { name: 'Leave company' })).toBeVisible();
  });
  await step(page, 'leaves it', async () => {
    await press(page, 'Leave company');
    await answer(page, 'Leave');
    // This is the entry that began the test; its return shows that the account belongs to no
    // company any more.
    await expect(page.getByRole('button', { name: /^Company Create/ })).toBeVisible();
  });
  await step(otherPage, 'the friend dissolves it', async () => {
    // The friend's page has stood among the messages since the cancelled invitation, two levels
    // below the tab that lists the company.
    await press(otherPage, 'Back');
    await press(otherPage, 'Back');
    await press(otherPage, /^Lakeside Networks/);
    await press(otherPage, 'Dissolve company');
    await answer(otherPage, 'Dissolve');
    await expect(otherPage.getByRole('button', { name: /^Company Create/ })).toBeVisible();
  });
});

test('default: a company has its province and city', async ({ page, request }) => {
  await begin(page, 'default', await newAccount(request, 'default'));
  await openTab(page, 'Me');
  await press(page, /^Company Create/);
  // Exact, because names otherwise match as substrings and a longer place name could be hit as
  // well.
  const choose = (name: string) => page.getByRole('radio', { name, exact: true }).click();
  await step(page, 'chooses the city', async () => {
    await field(page, 'Company name').fill('湖畔网络');
    await press(page, /Choose province and city/);
    await choose('江苏省');
    await choose('苏州市');
    await press(page, 'OK');
    await expect(page.getByRole('button', { name: /江苏省 苏州市/ })).toBeVisible();
  });
  await step(page, 'makes the company', async () => {
    await press(page, 'Create company');
    await expect(page.getByText('江苏省 | 苏州市')).toBeVisible();
  });
  await step(page, 'changes its name only', async () => {
    await press(page, 'Back');
    await press(page, /^湖畔网络/);
    // The same pattern is pressed twice on purpose: first the entry that opens the company, then
    // the button inside it that leads to the form.
    await press(page, /^湖畔网络/);
    await field(page, 'Company name').fill('湖畔');
    await press(page, 'Save');
    // The space after the new name keeps the old, longer name from matching. Province and city
    // were not touched in the form, so finding them here shows that saving the name alone keeps
    // them.
    await expect(page.getByRole('button', { name: /^湖畔 江苏省 \| 苏州市/ })).toBeVisible();
  });
});
