import { expect } from '@playwright/test';
import type { Device, Network } from '../simulator/world';
import { begin, field, isolatedWorld, openTool, press, project, step, test } from './road';

const LNID = 'maplestreet001';

test.describe('a network that has no scene', () => {
  const sim = isolatedWorld();

  test('gets one once all its devices are there', async ({ browser }) => {
    const { networks, devices } = sim.world;
    const office = networks.find(({ lnid }) => lnid === LNID) as Network;
    Object.assign(office, { sceneType: '', keyValues: { networkScene: 'normal' } });
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await press(page, /^Manage through the cloud/);
    await openTool(page, 'Earlier project page');
    await step(page, 'says what it is for', async () => {
      await page.getByRole('tab', { name: /^Scene/ }).click();
      await press(page, 'Set up now Change');
      await expect(page.getByRole('radio', { name: 'Office' })).toBeChecked();
      await page.getByRole('radio', { name: 'Shop' }).click();
    });
    const point = devices.findLast(({ networkId }) => networkId === LNID) as Device;
    point.status = 'OFF';
    await step(page, 'waits for a device that is off', async () => {
      await press(page, 'Go on');
      await expect(page.getByText('4 of 5 devices online')).toBeVisible();
      expect(office.sceneType).toBe('STORE');
    });
    await step(page, 'says that these are all', async () => {
      point.status = 'ON';
      await press(page, 'These are all');
    });
    await step(page, 'sees how they are connected', async () => {
      const map = page.frameLocator('iframe[src]');
      await expect(map.getByText('Office switch')).toBeVisible();
      await map.getByRole('button', { name: 'This is right' }).click();
    });
    await step(page, 'names its Wi-Fi, and goes through the plan', async () => {
      await page.getByRole('button', { name: /^Main Wi-Fi/ }).click();
      await field(page, /^Wi-Fi name/).fill('Maple Street Shop');
      await field(page, 'Password').fill('Open-2026');
      await press(page, 'Done');
      await press(page, 'Next');
      await press(page, 'Next');
      await press(page, 'Apply');
    });
    await step(page, 'follows what the devices make of it', async () => {
      await expect(page.getByRole('progressbar', { name: 'The devices are being set up' })).toBeVisible();
      await expect(page.getByText('The network is ready')).toBeVisible();
    });
    await step(page, 'goes back to the project', async () => {
      await press(page, 'Open the project');
      await expect(page.getByText('Managed through the cloud').last()).toBeVisible();
    });
    await step(page, 'is home with one more step', async () => {
      await press(page, 'Back');
      await expect(project(page, 'Maple Street Office')).toBeVisible();
    });
  });
});
