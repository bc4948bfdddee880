import { expect, test } from '@playwright/test';
import { begin, openTool, ownTown, press, project, step } from './road';

test.describe('a network is set up for what it is for', () => {
  const town = ownTown({ speed: 5 });

  test('the cameras of an office get their own network; a device refuses, and takes it at the second try', async ({
    browser,
  }) => {
    const { devices, networks } = town.world;
    const office = networks.find(({ lnid }) => lnid === 'maplestreet001');
    const access = devices.find(({ hostName }) => hostName === 'Office switch');
    if (!office || !access) throw new Error('there is no such office');
    const page = await browser.newPage({ baseURL: town.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await press(page, /^Manage through the cloud/);
    await openTool(page, 'Earlier project page');
    await page.getByRole('tab', { name: /^Scene/ }).click();

    await step(page, 'gives the cameras a port of their own', async () => {
      await press(page, /^Set up now/);
      await press(page, 'Next');
      await press(page, /^Cameras/);
      await page.getByRole('switch', { name: 'Cameras' }).click();
      await page.getByRole('checkbox', { name: /^5(,|$)/ }).click();
      await press(page, 'Done');
      await expect(page.getByRole('button', { name: /^Cameras/ })).toContainText('192.168.70.1');
      expect(access.ports[4]?.vlan).toBe(1);
      await press(page, 'Next');
    });
    await step(page, 'sees which device refused which step', async () => {
      access.documents.sceneFault = 'VLAN';
      await press(page, 'Apply');
      await expect(page.getByRole('button', { name: /^VLAN.*Refused/ })).toBeVisible({ timeout: 30000 });
      expect(access.ports[4]?.vlan).toBe(1);
    });
    await step(page, 'mends it and tries again', async () => {
      access.documents.sceneFault = undefined;
      await press(page, 'Try again');
      await expect(page.getByText('All devices work as planned')).toBeVisible({ timeout: 30000 });
      expect(access.ports[4]?.vlan).toBe(70);
      expect(office.documents.vlanNames).toMatchObject({ 70: 'Cameras' });
    });
  });
});
