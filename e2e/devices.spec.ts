import { type Browser, expect, type Page } from '@playwright/test';
import { begin, field, isolatedWorld, project, step, test } from './road';

const HOTEL = 'Harbor View Hotel';
const PASSWORD = 'Network-2026';

const visits = [
  { edition: 'intl', installer: 'installer@example.com', road: 'cloud' },
  { edition: 'default', installer: '19900000001', road: 'site' },
] as const;

const roads = {
  cloud: async (page: Page) => {
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
  },
  site: async (page: Page) => {
    await page.getByRole('button', { name: 'Manage on site' }).click();
    await field(page, /password/i).fill(PASSWORD);
    await page.getByRole('button', { name: 'OK', exact: true }).click();
  },
};

const rename = async (page: Page, name: string) => {
  await page.getByRole('button', { name: 'Rename the device' }).click();
  const question = page.getByRole('dialog', { name: 'Rename the device' });
  await question.getByRole('textbox').fill(name);
  await question.getByRole('button', { name: 'OK' }).click();
  await expect(page.getByRole('heading', { name, exact: true })).toBeVisible();
};

test.describe('a hotel with its devices', () => {
  // The tests restart devices, which would disturb others.
  const sim = isolatedWorld({ forEach: true });

  const openPage = (browser: Browser) => browser.newPage({ baseURL: sim.url });

  for (const { edition, installer, road } of visits) {
    test(`${edition}, ${road}: a gateway gets a name, restarts and comes back`, async ({ browser }) => {
      const page = await openPage(browser);
      await begin(page, edition, installer, PASSWORD);
      await step(page, 'opens the gateway from the drawing of the network', async () => {
        await project(page, HOTEL).click();
        await roads[road](page);
        await page.getByRole('button', { name: 'VU50-P, ' }).click();
        await page.getByRole('button', { name: 'Hotel gateway' }).click();
      });
      await step(page, 'sees what its ports do', async () => {
        await expect(page.getByRole('img', { name: 'LAN0, 1000 Mbps' })).toBeVisible();
        await expect(page.getByRole('img', { name: 'LAN1, No link' })).toBeVisible();
      });
      await step(page, 'names it', () => rename(page, 'Cellar gateway'));
      await step(page, 'restarts it', async () => {
        await page.getByRole('button', { name: 'Restart' }).click();
        const question = page.getByRole('alertdialog', { name: 'Restart Cellar gateway?' });
        await expect(question).toContainText('no Internet');
        await question.getByRole('button', { name: 'Restart' }).click();
        await expect(page.getByText('Restarting', { exact: true }).last()).toBeVisible();
      });
      await step(page, 'looks at the list meanwhile', async () => {
        await page.getByRole('button', { name: 'Back' }).last().click();
        await page.getByRole('button', { name: 'Cellar gateway' }).click();
        await expect(page.getByText('Restarting', { exact: true }).last()).toBeVisible();
      });
      await step(page, 'sees it come back', async () => {
        await expect(page.getByText('Cellar gateway is back')).toBeVisible({ timeout: 40000 });
        await expect(page.getByText('Online', { exact: true }).last()).toBeVisible();
        await expect(page.getByText('This device is offline')).toBeHidden();
        await expect(page.getByRole('img', { name: 'LAN0, 1000 Mbps' })).toBeVisible();
      });
      await step(page, 'finds it in the list by its new name', async () => {
        await page.getByRole('button', { name: 'Back' }).last().click();
        await expect(page.getByRole('button', { name: 'Cellar gateway' })).toBeVisible();
      });
    });
  }
});
