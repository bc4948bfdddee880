import { expect, type Page } from '@playwright/test';
import type { Doc } from '../simulator/world';
import { acknowledge, begin, field, isolatedWorld, openTool, press, project, step, test } from './road';

const HOTEL = 'Harbor View Hotel';
const STAFF = 'HarborView-Staff';
const PASSWORD = 'Network-2026';

const editions = [
  { edition: 'intl', installer: 'installer@example.com', viewport: { width: 390, height: 844 } },
  // On a tablet, the Wi-Fis on the project's page are in view, and could move when it reads them again.
  { edition: 'default', installer: '19900000001', viewport: { width: 1024, height: 768 } },
] as const;

const openWifi = async (page: Page, road: 'Manage on site' | 'Manage through the cloud', password?: string) => {
  await project(page, HOTEL).click();
  await page.getByRole('button', { name: road }).click();
  if (password) {
    await field(page, /password/i).fill(password);
    await page.getByRole('button', { name: 'OK', exact: true }).click();
  }
  await openTool(page, 'Wi-Fi');
  await page.getByRole('button', { name: STAFF }).click();
};

const save = (page: Page) => page.getByRole('button', { name: 'Save', exact: true }).click();

test.describe('the Wi-Fi of a hotel', () => {
  // All clients there use it, so each test has a world of its own.
  const sim = isolatedWorld({ forEach: true });

  for (const { edition, installer, viewport } of editions) {
    test(`${edition}: a password is changed on site and through the cloud, and shows in both`, async ({ browser }) => {
      const page = await browser.newPage({ baseURL: sim.url, viewport });
      await begin(page, edition, installer, PASSWORD);
      await step(page, 'opens the Wi-Fi on site', () => openWifi(page, 'Manage on site', PASSWORD));
      await step(page, 'gives it another password', async () => {
        await field(page, 'Password').fill('short');
        await save(page);
        await expect(page.getByRole('alert')).toContainText('8 to 63');
        await field(page, 'Password').fill('It\'s "our" Wi-Fi');
        await expect(page.getByText(`Everybody on ${STAFF} is disconnected`)).toBeVisible();
        await save(page);
        await acknowledge(page, 'The Wi-Fi settings are saved');
      });
      await step(page, 'finds it in the cloud', async () => {
        await openWifi(page, 'Manage through the cloud');
        await expect(field(page, 'Password')).toHaveValue('It\'s "our" Wi-Fi');
      });
      await step(page, 'changes it there, though the answer is lost', async () => {
        await field(page, 'Password').fill('Season 2027');
        // The cloud makes the change, but its answer is lost.
        await page.route(/\/networks\/\d+\/wifi/, async (route) => {
          if (route.request().method() !== 'POST') return route.continue();
          await route.fetch();
          await route.abort();
        });
        await save(page);
        await acknowledge(page, 'The Wi-Fi settings are saved');
        await page.unrouteAll();
      });
      await step(page, 'adds two, the second while the first is still on its way', async () => {
        let deliver = () => {};
        const sent = new Promise<void>((resolve) => {
          deliver = resolve;
        });
        await page.route(/\/networks\/\d+\/wifi/, async (route) => {
          if (route.request().method() === 'POST') await sent;
          await route.continue();
        });
        await openTool(page, 'Wi-Fi');
        const add = async (name: string) => {
          await press(page, 'Add a Wi-Fi');
          await field(page, 'Name').fill(name);
          await field(page, 'Password').fill('Season 2027');
        };
        await add('Bar');
        await save(page);
        await press(page, 'Back');
        await add('Kitchen');
        deliver();
        const names = () =>
          sim.world.lans
            .find(({ id }) => id === 'hotel')
            ?.documents.wireless.ssidList.map((entry: Doc) => entry.ssidName);
        await expect.poll(names).toContain('Bar');
        await save(page);
        await acknowledge(page, 'The Wi-Fi settings are saved');
        expect(names()).toEqual(expect.arrayContaining(['Bar', 'Kitchen']));
        await page.unrouteAll();
      });
      await step(page, 'finds it on site', async () => {
        await page.getByRole('button', { name: 'Back' }).last().click();
        await openWifi(page, 'Manage on site');
        await expect(field(page, 'Password')).toHaveValue('Season 2027');
      });
    });
  }
});
