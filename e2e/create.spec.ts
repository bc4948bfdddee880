import { expect, type Page, test } from '@playwright/test';
import { begin, field, newAccount, project, step } from './road';

const FACTORY = '@Tolvar-m7F3A';

/** The phone's own list of Wi-Fis. */
const chooseWifi = (page: Page, ssid: string) =>
  page.getByRole('dialog', { name: 'Wi-Fi', exact: true }).getByRole('button', { name: ssid }).click();

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('intl: an installer makes new devices a network around a gateway', async ({ page, request }) => {
  test.setTimeout(240000);
  const name = 'Harbour cafe';
  await begin(page, 'intl', await newAccount(request, 'intl'));
  await step(page, 'begins a project', async () => {
    await press(page, 'New project');
    await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
    await press(page, 'The devices are ready');
  });
  await step(page, 'joins the Wi-Fi of the new gateway', async () => {
    // The phone is on the Wi-Fi of the hotel around it.
    await press(page, 'Add another');
    await press(page, 'Choose the Wi-Fi');
    await chooseWifi(page, FACTORY);
    await expect(page.getByRole('heading', { name: 'Found 4 devices' })).toBeVisible({ timeout: 60000 });
  });
  await step(page, 'names the project', async () => {
    await press(page, 'Set up');
    await field(page, 'Project name').fill(name);
    await field(page, 'Password of the devices').fill('Harbour-2026');
    await press(page, 'Next');
  });
  await step(page, 'enters the Internet line', async () => {
    await press(page, 'Create');
    await expect(page.getByRole('heading', { name: `${name} is set up` })).toBeVisible({ timeout: 120000 });
  });
  await step(page, 'gives it a Wi-Fi', async () => {
    await press(page, 'Name the Wi-Fi');
    await field(page, 'Name').fill(name);
    await field(page, 'Password').fill('flat white 7');
    await press(page, 'Save');
    await expect(page.getByText('Managed on site')).toBeVisible({ timeout: 120000 });
  });
  await step(page, 'finds it among the projects', async () => {
    await press(page, 'Back');
    await expect(project(page, name)).toBeVisible();
  });
});
