import { readFileSync } from 'node:fs';
import { expect, type Page, test } from '@playwright/test';
import { begin, field, openTool, press, project } from './road';

const OUT = '/tmp/sh5110';
const only = process.env.ONLY;
const shot = async (page: Page, name: string) => {
  await page.waitForTimeout(900);
  await page.screenshot({ path: `${OUT}/${name}.png` });
};
const look = (name: string, work: (page: Page, lang: string, width: number) => Promise<unknown>, edition: 'intl' | 'default' = 'intl') => {
  if (only && !only.split(',').includes(name)) return;
  test(name, async ({ browser }) => {
    test.setTimeout(200000);
    const page = await (await browser.newContext({ viewport: { width: Number(process.env.W ?? 390), height: 844 }, baseURL: process.env.BASE_URL })).newPage();
    try {
      await begin(page, edition, edition === 'intl' ? 'installer@example.com' : '19900000001', 'Network-2026');
      await work(page, 'en', 390);
    } finally {
      await shot(page, `${name}-end`);
    }
  });
};
const site = async (page: Page, name = 'Maple Street Office') => {
  await project(page, name).click();
  await page.getByRole('button', { name: /^Manage through the cloud/ }).click();
  await expect(page.getByRole('button', { name: /^Devices online/ })).toBeVisible();
};

look('strip', async (page) => {
  await site(page);
  const tabs = page.getByRole('tab');
  await expect(tabs.nth(3)).toBeVisible();
  await shot(page, 'strip-0');
  await tabs.nth(2).click();
  await shot(page, 'strip-1');
  await tabs.nth(3).click();
  await shot(page, 'strip-2');
  await page.getByRole('tab', { name: 'Network' }).first().click();
});
look('guest', async (page) => {
  await site(page);
  await page.getByRole('tab', { name: 'Guest Wi-Fi' }).click();
  await shot(page, 'guest-0');
  const start = page.getByRole('button', { name: 'Set it up' });
  if (await start.isVisible()) await start.click();
  await shot(page, 'guest-1');
});
look('lines', async (page) => {
  await site(page);
  await page.getByRole('tab', { name: 'Internet lines' }).click();
  await shot(page, 'lines-0');
  await page.getByRole('button', { name: 'Set it up' }).click();
  await shot(page, 'lines-1');
});
look('pool', async (page) => {
  await site(page);
  await press(page, 'Add a Wi-Fi');
  await shot(page, 'pool-0');
  await page.getByText(/More settings|Advanced|VLAN/).first().click().catch(() => {});
  await page.mouse.wheel(0, 2000);
  await shot(page, 'pool-1');
});
look('save', async (page) => {
  await site(page);
  await openTool(page, 'Password');
  await shot(page, 'save-0');
});
