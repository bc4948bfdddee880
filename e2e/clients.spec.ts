import { expect, type Page } from '@playwright/test';
import { addClients } from '../simulator/site/make';
import { type Simulator, startSimulator } from '../simulator/start';
import type { Client } from '../simulator/world';
import { acknowledge, answer, begin, press, project, restart, step, test } from './road';

const GUEST = 'Phone of room 214';

test.describe('on a site with 2,000 clients', () => {
  let site: Simulator;
  let guest: Client;
  test.beforeAll(async () => {
    site = await startSimulator({ speed: 5, devServer: process.env.BASE_URL });
    const { world } = site;
    const hotel = world.lans.find(({ id }) => id === 'hotel');
    const points = world.devices.filter(
      (device) => device.lanId === 'hotel' && device.radios.length && device.status === 'ON',
    );
    if (hotel) addClients(world, hotel, 1900, points);
    guest = world.clients.filter(({ lanId, ssid, online }) => lanId === 'hotel' && ssid && online)[700] as Client;
    guest.name = GUEST;
  });
  test.afterAll(() => site.close());

  const find = async (page: Page) => {
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await page.getByRole('button', { name: /^Clients now/ }).click();
    await page.getByRole('searchbox', { name: /^Search clients \(\d+\)$/ }).fill('room 214');
    await page.getByRole('button', { name: GUEST }).click();
    await expect(page.getByRole('button', { name: 'Block on all Wi-Fis' })).toBeVisible();
  };
  const block = async (page: Page) => {
    await page.getByRole('button', { name: 'Block on all Wi-Fis' }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Block' }).click();
  };

  test("intl: one guest's phone is kept off the Wi-Fi, and let in again", async ({ browser }) => {
    let page = await (await browser.newContext({ baseURL: site.url })).newPage();
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await step(page, 'finds the phone', () => find(page));
    await step(page, 'loses the connection on the way', async () => {
      await page.context().setOffline(true);
      await block(page);
      await acknowledge(page, 'connection');
      expect(guest.online).toBe(true);
      await page.context().setOffline(false);
    });
    await step(page, 'opens the application again and blocks it', async () => {
      page = await restart(page);
      await find(page);
      await block(page);
      await expect(page.getByText('Blocked', { exact: true })).toBeVisible();
      expect(guest.online).toBe(false);
    });
    await step(page, 'misses it among the clients', async () => {
      await page.getByRole('button', { name: 'Back' }).click();
      await expect(page.getByText('No client found')).toBeVisible();
    });
    await step(page, 'lets it in again', async () => {
      await page.getByRole('button', { name: 'Show' }).click();
      await page.getByRole('button', { name: /^All of this network/ }).click();
      await page.getByRole('button', { name: 'Delete', exact: true }).click();
      await press(page, 'Choose another Wi-Fi');
      await page.getByRole('radio', { name: 'HarborView-Guest' }).click();
      await answer(page, 'Cancel');
      await page.getByRole('button', { name: 'Save' }).click();
      await expect.poll(() => guest.online).toBe(true);
    });
    await step(page, 'sees the clients of a Wi-Fi before he makes its list', async () => {
      await page.getByRole('button', { name: /^HarborView-Guest/ }).click();
      await press(page, 'Add a client');
      await expect(page.getByRole('checkbox').nth(1)).toHaveText(/HarborView-Guest/);
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'blocks two others', async () => {
      await page.getByRole('button', { name: /^All of this network/ }).click();
      const adder = page.getByRole('button', { name: 'Add a client', exact: true });
      for (const index of [1, 2]) {
        await adder.click();
        await page.getByRole('checkbox').nth(index).click();
        await press(page, 'Add 1');
      }
      await expect(page.getByRole('button', { name: 'Delete', exact: true })).toHaveCount(2);
      await press(page, 'Save');
      await expect(page.getByText('2 clients denied')).toBeVisible();
    });
  });
});
