/*
 * Follows one application across two pages: the installer's page sends it, the distributor's page
 * enters a first order for it, and the installer's page then has to show the welcome. The company
 * name ties the two sides together, since the distributor finds the application by it. The steps
 * build on each other: the form is first sent incomplete, then interrupted by a new sign-in, and
 * only then completed and sent.
 */
import { expect, type Page } from '@playwright/test';
import {
  acknowledge,
  begin,
  expireLogins,
  field,
  newAccount,
  openTab,
  press,
  secondPhone,
  signIn,
  step,
  test,
} from './road';

const picture = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==',
  'base64',
);
const addPicture = async (page: Page) => {
  // Starts listening before the press, because the event could otherwise fire before anyone waits
  // for it. The promise is awaited only after the press.
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'Add a picture');
  await (await chooser).setFiles({ name: 'paper.png', mimeType: 'image/png', buffer: picture });
  await expect(page.getByRole('button', { name: 'Remove the picture' })).toBeVisible();
};

test('intl: an installer applies as a partner, and his distributor certifies him', async ({
  page,
  browser,
  request,
}) => {
  const installer = await newAccount(request, 'intl');
  // The time makes the name differ between runs, so the distributor's list can be searched for
  // this run's application. It holds only letters, spaces and digits, so it can go into a pattern
  // below without escaping.
  const company = `Lakeside Cabling ${Date.now()}`;
  await begin(page, 'intl', installer);
  await openTab(page, 'Me');
  await press(page, 'Partner programme');
  await press(page, 'Become a partner');
  await step(page, 'forgets half of it', async () => {
    await field(page, 'First name').fill('Mina');
    await field(page, 'Last name').fill('Roth');
    await field(page, 'Company').fill(company);
    await field(page, 'Phone number').fill('+62 21 555 0102');
    await press(page, 'Send application');
    await expect(page.getByText('Choose a country or region.')).toBeVisible();
  });
  await step(page, 'is signed out by the cloud, signs in again and goes on', async () => {
    // The login ends while the form is half filled, so the sign-in comes in the middle of the
    // application. The check of the company afterwards shows that text typed before it has
    // survived.
    await expireLogins(request, installer);
    await press(page, /^Country or region/);
    await page.getByRole('searchbox', { name: 'Search' }).last().fill('Indonesia');
    await press(page, /^Indonesia/);
    await press(page, 'Sign in');
    await signIn(page, installer);
    await expect(field(page, 'Company')).toHaveValue(company);
  });
  await step(page, 'chooses the distributor', async () => {
    await press(page, /^Distributor/);
    await page.getByRole('menuitem', { name: 'Meridian Distribution' }).click();
    await press(page, /^Your contact there/);
    await page.getByRole('menuitem', { name: 'Rina Hartono' }).click();
  });
  await step(page, 'applies', async () => {
    await page.getByRole('radio', { name: 'Switching' }).click();
    await page.getByRole('checkbox', { name: 'Education' }).click();
    await addPicture(page);
    await press(page, 'Send application');
    await expect(page.getByText('Your application is being looked at')).toBeVisible();
  });

  const otherPage = await secondPhone(browser);
  await begin(otherPage, 'intl', 'rina@example.com', 'Network-2026');
  await openTab(otherPage, 'Me');
  await press(otherPage, 'Partner programme');
  await press(otherPage, 'Registered partners');
  await step(otherPage, 'the distributor enters the first order', async () => {
    await press(otherPage, new RegExp(`^${company}`));
    // Types key by key, so that the field formats the amount as it grows. The third decimal is
    // dropped, not rounded: 1234.567 becomes 1,234.56, where rounding would give 1,234.57.
    await field(otherPage, 'Amount (USD)').pressSequentially('1234.567');
    await expect(field(otherPage, 'Amount (USD)')).toHaveValue('1,234.56');
    await addPicture(otherPage);
    await otherPage.getByRole('radio', { name: 'Switching' }).click();
    await otherPage.getByRole('checkbox', { name: 'Education' }).click();
    await press(otherPage, 'Send for certification');
    await acknowledge(otherPage, 'The partner is under review now.');
    await expect(otherPage.getByText(company)).toBeVisible();
  });
  await step(page, 'is a partner', async () => {
    // Repeats the whole block until the welcome appears, leaving and reopening the application on
    // each try. The short timeout ends a try early, so that the next one can open the page afresh.
    await expect(async () => {
      await press(page, 'Back');
      await press(page, /^Your application/);
      await expect(page.getByText('Welcome to the partner programme')).toBeVisible({ timeout: 3000 });
    }).toPass();
  });
});
