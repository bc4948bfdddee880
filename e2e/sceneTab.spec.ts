import { expect } from '@playwright/test';
import { switchSettingsOf } from '../simulator/site/switches';
import { type Simulator, startSimulator } from '../simulator/start';
import type { Device, Lan, Network } from '../simulator/world';
import { begin, openTool, press, project, step, test } from './road';

const LNID = 'maplestreet001';

test.describe('the scene of a network', () => {
  let sim: Simulator;
  let gateway: Device;
  let point: Device;
  let office: Network;
  test.beforeAll(async () => {
    sim = await startSimulator({ speed: 5, devServer: process.env.BASE_URL });
    // The settings that the office has already.
    const { devices, networks, lans } = sim.world;
    const deviceOf = (type: string) =>
      devices.find(({ networkId, productType }) => networkId === LNID && productType === type) as Device;
    const access = deviceOf('LOQ');
    gateway = deviceOf('VUX');
    point = deviceOf('KIV');
    office = networks.find(({ lnid }) => lnid === LNID) as Network;
    const lan = lans.find(({ id }) => id === 'office') as Lan;
    const range = (vlanid: string, ipaddr: string) => ({ vlanid, ipaddr, netmask: '255.255.255.0', ignore: '0' });
    gateway.documents.network = {
      lan: [
        { ...range('1', '192.168.10.1'), ipstart: '192.168.10.2', limit: '250' },
        { ...range('70', '192.168.70.1'), ipstart: '192.168.70.2', limit: '100' },
      ],
    };
    office.documents.vlanNames = { 70: 'Cameras' };
    Object.assign(access.ports[6] ?? {}, { vlan: 70 });
    switchSettingsOf(access).guard.enable = true;
    lan.documents.wireless.ssidList[1].tmngt = { tmngtName: 'Opening hours', tmmode: 'def', ssidTmngInfo: {} };
  });
  test.afterAll(() => sim.close());

  test('is shown and changed on its tab, which also names obstacles', { tag: '@slowPhone' }, async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await openTool(page, 'Earlier project page');
    await step(page, 'sees how the office is set up', async () => {
      await page.getByRole('tab', { name: 'Scene Office' }).click();
      await expect(page.getByRole('heading', { name: 'Wi-Fi (2)' })).toBeVisible();
      await expect(page.getByText('At certain times only')).toBeVisible();
      await expect(page.getByText('192.168.70.1/24')).toBeVisible();
      await expect(page.getByText('Loop prevention')).toBeVisible();
      await page.getByText('Loop prevention').scrollIntoViewIfNeeded();
    });
    await step(page, 'goes on to its settings', async () => {
      await press(page, 'Set up now Change');
      await expect(page.getByRole('button', { name: 'Main Wi-Fi MapleStreet' })).toBeVisible({ timeout: 30000 });
      await page.getByRole('button', { name: 'Back' }).click();
    });
    await step(page, 'sees that a colleague has made it a hotel', async () => {
      office.sceneType = 'HOTEL';
      await press(page, 'Load again');
      await expect(page.getByRole('tab', { name: 'Scene Hotel' })).toBeVisible();
    });
    await step(page, 'says on the map what an unknown device is', async () => {
      office.documents.unknownDevice = true;
      await press(page, 'Load again');
      await press(page, 'Map');
      const map = page.frameLocator('iframe[src*=topo]');
      await expect(map.getByText('Office gateway')).toBeVisible();
      await map.getByRole('button', { name: 'A switch' }).click();
      await expect(map.getByRole('button', { name: 'A switch' })).toBeHidden();
      await press(page, 'Back');
    });
    await step(page, 'cannot change it while an access point is away', async () => {
      Object.assign(point, { status: 'OFF' });
      await press(page, 'Load again');
      await expect(page.getByText('A device is offline.')).toBeVisible();
    });
    await step(page, 'is led to the firmware that the gateway needs first', async () => {
      Object.assign(point, { status: 'ON' });
      Object.assign(gateway, { software: 'VU_3.0(1)B11P2, Release(06181102)' });
      await press(page, 'Load again');
      await page.getByRole('button', { name: 'Upgrade', exact: true }).click();
      await expect(page.getByText('Office gateway')).toBeVisible();
    });
  });

  test('is chosen if the cloud has none, and decides what the cloud offers', async ({ browser }) => {
    const hotel = sim.world.networks.find(({ lnid }) => lnid === 'harborview0001') as Network;
    hotel.sceneType = '';
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await press(page, 'Choose');
    await page.getByText('Hotel', { exact: true }).last().click();
    await press(page, 'OK');
    await expect(page.getByRole('tab', { name: 'IPTV' })).toBeVisible();
    expect(hotel.sceneType).toBe('HOTEL');
  });
});
