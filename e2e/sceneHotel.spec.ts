import { expect, type Page } from '@playwright/test';
import { switchSettingsOf } from '../simulator/site/switches';
import type { Device } from '../simulator/world';
import { begin, field, isolatedWorld, press, project, step, test } from './road';

const LNID = 'harborview0001';

test.describe('a hotel', () => {
  const sim = isolatedWorld();

  const apply = async (page: Page) => {
    await press(page, 'Apply');
    await expect(page.getByRole('heading', { name: 'The network is ready' })).toBeVisible({ timeout: 60000 });
    await press(page, 'Open the project');
  };
  const openPlan = (page: Page) => press(page, /^Set up all networks at once/);
  /** Gives a wired network one port of a switch. */
  const wire = async (page: Page, name: string, device: string, port: number) => {
    await press(page, new RegExp(`^${name}`));
    await page.getByRole('switch', { name }).click();
    await press(page, /^Devices/);
    await page.getByRole('radio', { name: 'List' }).click();
    await page.getByRole('checkbox', { name: new RegExp(device) }).click();
    await press(page, 'OK');
    await page.getByRole('checkbox', { name: new RegExp(`^${port}(,|$)`) }).click();
    await press(page, 'Done');
    await expect(page.getByRole('button', { name: new RegExp(`^${name}`) })).toContainText('192.168.');
  };

  test('has its guests, its work and its cameras apart; later the guests get a new password', async ({ browser }) => {
    const { devices, lans } = sim.world;
    const ownDevices = devices.filter(({ networkId }) => networkId === LNID);
    for (const device of ownDevices) device.status = 'ON';
    const named = (name: string) => ownDevices.find(({ hostName }) => hostName === name) as Device;
    const onAir = () => lans.find(({ id }) => id === named('Core switch').lanId)?.documents.wireless.ssidList;
    const before = structuredClone(onAir());
    switchSettingsOf(named('Core switch')).snooping = { enable: true, option82: false, ports: [0] };

    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Harbor View Hotel').click();
    await press(page, /^Manage through the cloud/);
    await openPlan(page);
    await step(page, 'gives office and cameras ports of their own', async () => {
      await press(page, 'Next');
      await wire(page, 'Office', 'Floor 1 switch', 14);
      await wire(page, 'Cameras', 'Floor 2 switch', 15);
      await press(page, 'Next');
    });
    await step(page, 'sends it, and nothing else changes', async () => {
      await apply(page);
      const vlans = ['Floor 1 switch', 'Floor 2 switch'].map((name) => named(name).ports.map(({ vlan }) => vlan));
      expect(vlans.map((ports) => ports.filter((vlan) => vlan !== 1))).toEqual([[60], [70]]);
      expect([vlans[0]?.[13], vlans[1]?.[14]]).toEqual([60, 70]);
      expect(onAir()).toEqual(before);
    });
    await step(page, 'gives the guests a new password, and has DHCP watched on one more switch', async () => {
      await openPlan(page);
      await press(page, /HarborView-Guest/);
      await field(page, 'Password').fill('Sunset-2027');
      await press(page, 'Done');
      await press(page, 'Next');
      await expect(page.getByRole('button', { name: /^Cameras/ })).toContainText('192.168.70.1');
      await press(page, 'Next');
      await press(page, /^DHCP snooping/);
      await page.getByRole('switch', { name: 'Floor 1 switch' }).click();
      await expect(page.getByRole('switch', { name: 'Floor 1 switch' })).toBeChecked();
      await press(page, 'Back');
      await apply(page);
      expect(
        ownDevices.filter((device) => switchSettingsOf(device).snooping.enable).map(({ hostName }) => hostName),
      ).toEqual(['Core switch', 'Floor 1 switch']);
      const passwords = onAir().map(({ password }: { password: string }) => password);
      expect(passwords).toEqual(
        before.map(({ password }: { password: string }) => password.replace('welcome-2026', 'Sunset-2027')),
      );
    });
  });
});
