import { type Browser, expect, type Page } from '@playwright/test';
import { begin, isolatedWorld, openOnSite, project, step, test } from './road';

const PASSWORD = 'Network-2026';

test.describe('a device that comes and goes while its page is open', () => {
  const sim = isolatedWorld({ forEach: true });

  const deviceCalled = (name: string) => {
    const device = sim.world.devices.find(({ hostName }) => hostName === name);
    if (!device) throw new Error(`no ${name}`);
    return device;
  };
  const openPage = (browser: Browser) => browser.newPage({ baseURL: sim.url });
  const state = (page: Page, text: string) => page.getByText(text, { exact: true }).last();
  const reload = (page: Page) => page.getByRole('button', { name: 'Load again' }).last().click();

  test('on site an access point is plugged in and gets its name', async ({ browser }) => {
    const page = await openPage(browser);
    await begin(page, 'default', '19900000001', PASSWORD);
    const point = deviceCalled('Floor 2 room 205');
    await step(page, 'opens its page while it is offline', async () => {
      await openOnSite(page, 'Harbor View Hotel');
      await page.getByRole('button', { name: 'KIV40, ' }).click();
      await page.getByRole('button', { name: 'Floor 2 room 205' }).click();
      await expect(page.getByText('This device is offline')).toBeVisible();
    });
    await step(page, 'sees it come, and names it', async () => {
      point.status = 'ON';
      await expect(state(page, 'Online')).toBeVisible({ timeout: 20000 });
      await page.getByRole('button', { name: 'Rename the device' }).click();
      const question = page.getByRole('dialog', { name: 'Rename the device' });
      await question.getByRole('textbox').fill('Room 206');
      await question.getByRole('button', { name: 'OK' }).click();
      await expect(page.getByRole('heading', { name: 'Room 206', exact: true })).toBeVisible();
    });
  });

  test('a router comes back, gets another name elsewhere and leaves again', async ({ browser }) => {
    const page = await openPage(browser);
    await begin(page, 'default', '19900000001', PASSWORD);
    const router = deviceCalled('Villa router');
    await step(page, 'opens its page while it is offline', async () => {
      router.status = 'OFF';
      await project(page, 'Cedar Lane Villa').click();
      await page.getByRole('button', { name: 'Manage through the cloud' }).click();
      await page.getByRole('button', { name: 'ZOQ18, ' }).click();
      await page.getByRole('button', { name: 'Villa router' }).click();
      await expect(page.getByText('This device is offline')).toBeVisible();
    });
    await step(page, 'sees it come back', async () => {
      router.status = 'ON';
      await expect(state(page, 'Clients now')).toBeVisible({ timeout: 20000 });
    });
    await step(page, 'sees it gone again, by its new name', async () => {
      router.status = 'OFF';
      router.hostName = 'Cellar router';
      await reload(page);
      await expect(page.getByRole('heading', { name: 'Cellar router', exact: true })).toBeVisible();
      await expect(state(page, 'Offline')).toBeVisible();
      await expect(page.getByText('This device is offline')).toBeVisible();
      await expect(page.getByRole('button', { name: 'Clients now' })).toBeHidden();
    });
  });
});
