import { expect, type Page } from '@playwright/test';
import { joinWifi } from '../simulator/air';
import { acknowledge, field, isolatedWorld, open, press, signIn, step, test } from './road';

test.describe('a home owner and his router', () => {
  const sim = isolatedWorld({ speed: 5 });

  const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();
  const title = (page: Page, name: string) => page.getByRole('heading', { name, exact: true }).last();

  test('looks after Wi-Fi and devices without knowing anything of networks', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    page.setDefaultTimeout(25000);
    const routers = sim.world.devices.filter(({ lanId }) => lanId === 'home');
    await open(page, 'homeIntl');

    await step(page, 'is led to the login', async () => {
      await openTab(page, 'Network');
      await signIn(page, 'owner@example.com', 'Network-2026');
      await openTab(page, 'Network');
    });
    await step(page, 'copies the Wi-Fi for a visitor', async () => {
      await press(page, 'Copy: BirchRoad7');
      await expect(page.getByText('Copied. Paste it into a message.')).toBeVisible();
    });
    await step(page, 'is told when the password may be another one by now', async () => {
      const wifi = /\/networks\/\d+\/wifi/;
      await page.route(wifi, (route) => route.abort());
      await page.reload();
      await openTab(page, 'Network');
      const warning = page.getByText(/^This may be out of date/);
      await expect(warning).toBeVisible();
      await expect(page.getByText('Password: Birch-2026')).toBeVisible();
      await page.unroute(wifi);
      await press(page, 'Try again');
      await expect(warning).toBeHidden();
    });
    await step(page, 'lets all devices send less, of which one refuses at first', async () => {
      const isLast = (body: string | null) =>
        !!body?.includes('"PUT"') && body.includes(`${routers.at(-1)?.serialNumber}`);
      await page.route(/\/proxy\//, (route) =>
        isLast(route.request().postData()) ? route.fulfill({ json: { code: 1, msg: 'busy' } }) : route.fallback(),
      );
      await page.getByRole('radio', { name: 'Low' }).click();
      await expect(page.getByText('Not every device took the new strength')).toBeVisible();
      await page.unroute(/\/proxy\//);
      await press(page, 'Try again');
      const powers = () => routers.flatMap(({ radios }) => radios.map(({ power }) => Number(power)));
      await expect.poll(powers).toEqual([50, 50, 50, 50]);
      await expect(page.getByRole('radio', { name: 'Low' })).toBeChecked();
    });
    await step(page, 'turns the lights off', async () => {
      await press(page, 'Lights are on');
      await expect(page.getByRole('button', { name: 'Lights are off' })).toBeVisible();
    });
    await step(page, 'is cut off by the provider, and enters the new account over the home’s Wi-Fi', async () => {
      const { lans, phones } = sim.world;
      const home = lans.find(({ id }) => id === 'home');
      const account = { username: 'birch@isp', password: 'Dial-2026' };
      Object.assign(home ?? {}, { internet: false, line: { dial: 'pppoe', ...account } });
      for (const phone of phones.values()) joinWifi(sim.world, phone, 'BirchRoad7', 'Birch-2026');
      await page.reload();
      await openTab(page, 'Network');
      // No advice here: the router may be installing firmware, which only the first tab knows.
      await expect(page.getByText('Your router is offline.', { exact: true })).toBeVisible();
      await press(page, 'Find out why');
      await expect(page.getByText('Your home is offline')).toBeVisible();
      await openTab(page, 'Network');
      await press(page, /^Internet access/);
      await field(page, /^The router's password/).fill('Network-2026');
      await press(page, 'OK');
      await page.getByRole('radio', { name: 'PPPoE' }).click();
      await field(page, 'Account with the Internet provider').fill(account.username);
      await field(page, 'Its password').fill(account.password);
      await press(page, 'Save');
      await expect.poll(() => home?.internet).toBe(true);
      // Wait until the page of the account has closed.
      await expect(title(page, 'Network')).toBeVisible();
      await expect(page.getByText('Your router is offline.')).toBeHidden({ timeout: 40000 });
    });
    await step(page, 'gives the Wi-Fi another name', async () => {
      await press(page, 'Home Wi-Fi Change');
      await field(page, /^Wi-Fi name/).fill('Birchwood');
      await press(page, 'Save');
      await acknowledge(page, 'Your router takes them over');
      await expect(title(page, 'Network')).toBeVisible();
      await expect(page.getByRole('button', { name: 'Copy: Birchwood' })).toBeVisible();
    });
    await step(page, 'looks how the router reaches the Internet', async () => {
      await press(page, /^Internet access/);
      await expect(title(page, 'Network')).toBeHidden();
      await page.goBack();
    });
    await step(page, 'names the device upstairs', async () => {
      await openTab(page, 'Home');
      await press(page, /^Study, /);
      await press(page, 'Rename the device');
      await field(page, /name/i).fill('Library');
      await press(page, 'OK');
      await expect(title(page, 'Library')).toBeVisible();
      await page.goBack();
      await expect(page.getByRole('button', { name: /^Library, / })).toBeVisible();
    });
    await step(page, 'sees which Wi-Fi disturb his own', async () => {
      await openTab(page, 'Services');
      await press(page, 'Wi-Fi around you');
      await expect(title(page, 'Wi-Fi around you')).toBeVisible();
    });
    await step(page, 'restarts everything', async () => {
      await press(page, 'Back');
      await openTab(page, 'Network');
      await press(page, 'Restart');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Restart' }).click();
      await press(page, 'Got it');
    });
    await page.close();
  });
});
