import { expect, type Page } from '@playwright/test';
import { begin, field, isolatedWorld, newAccount, phone, press, step, test } from './road';

/** Chooses a Wi-Fi in the phone's own list. */
const chooseWifi = (page: Page, ssid: string) =>
  page.getByRole('dialog', { name: 'Wi-Fi', exact: true }).getByRole('button', { name: ssid }).click();

test.describe('a pair of bridges over a quarry', () => {
  const sim = isolatedWorld();
  const pair = () => sim.world.devices.filter(({ mac }) => /4A:2[12]$/.test(mac));

  test('comes out of its box and tells how good its link is', async ({ browser }) => {
    test.setTimeout(240000);
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', await newAccount(page.request, 'intl'));
    await step(page, 'joins the Wi-Fi of a bridge', async () => {
      await press(page, 'New project');
      await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
      await press(page, 'The devices are ready');
      await press(page, 'Add another');
      await chooseWifi(page, '@Tolvar-b4A21');
      await expect(page.getByText('2 new bridges found')).toBeVisible();
    });
    await step(page, 'says in which country they stand', async () => {
      await press(page, 'Next');
      await page.getByRole('button', { name: /^Country/ }).click();
      await page.getByRole('dialog').getByText('Germany').click();
      await press(page, 'OK');
      await press(page, 'Next');
    });
    await step(page, 'names the project', async () => {
      // The bridges look for each other first.
      await field(page, 'Name of the project').fill('North quarry', { timeout: 70000 });
      await field(page, /^New password/).fill('Quarry-North-7');
      await press(page, 'Done');
      await expect(page.getByRole('heading', { name: 'North quarry' })).toBeVisible({ timeout: 60000 });
      expect(pair()).toMatchObject([0, 1].map(() => ({ networkName: 'North quarry', password: 'Quarry-North-7' })));
    });
    await step(page, 'is led back to the Wi-Fi of a bridge', async () => {
      await expect(page.getByText('Normal', { exact: true })).toBeVisible();
      await phone(page, 'wifi/leave');
      await page.getByRole('button', { name: /^Link 1/ }).click();
      await press(page, 'Choose the Wi-Fi');
      await chooseWifi(page, '@Tolvar-b4A22');
    });
    await step(page, 'sees how good the link is, and that a crane stands in its way', async () => {
      const farEnd = page.getByRole('button', { name: /^PYK50 4A22/ });
      await expect(farEnd).toHaveText(/Good.*780\sMbps/);
      for (const { documents } of pair()) documents.link = { ...documents.link, rssi: -78, rate: 65 };
      await expect(farEnd).toHaveText(/Weak.*65\sMbps/);
    });
    await step(page, 'is told so on the page of the project', async () => {
      await press(page, 'Back');
      await expect(page.getByText('A link needs a look')).toBeVisible();
    });
    await step(page, 'has gone home, and is asked only once for their Wi-Fi', async () => {
      await page.getByRole('button', { name: /^Link 1/ }).click();
      await expect(page.getByRole('button', { name: /^PYK50 4A22/ })).toHaveText(/Weak/);
      await phone(page, 'wifi/leave');
      await press(page, 'Cancel');
      await expect(page.getByRole('heading', { name: 'For all bridges' })).toBeVisible();
    });
  });
});
