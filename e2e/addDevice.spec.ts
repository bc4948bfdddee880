import { randomInt } from 'node:crypto';
import { expect } from '@playwright/test';
import {
  begin,
  field,
  isolatedWorld,
  newAccount,
  openOnSite,
  openTab,
  phone,
  press,
  project,
  restart,
  step,
  test,
} from './road';

// The device that is added by its code would disturb other tests.
const sim = isolatedWorld();

test('intl: a project begins with the code of an access point, and goes on after a restart', async ({ browser }) => {
  const phoneOfHis = await browser.newContext({ baseURL: sim.url });
  let page = await phoneOfHis.newPage();
  const sn = `G1R${randomInt(1e9, 1e10)}`;
  const scan = async () => {
    await press(page, 'New project');
    await page.getByRole('button', { name: /^Scan a code/ }).click();
    await phone(page, 'camera', { show: `KIV24;SN:${sn};MAC:0E8C40ABCDEF` });
    await press(page, 'Begin a project with it');
  };
  await begin(page, 'intl', 'installer@example.com', 'Network-2026');
  await step(page, 'reads the code', scan);
  await step(page, 'loses the connection before the device has joined', async () => {
    await page.route(/\/devices\/add\//, (route) => route.abort());
    await field(page, 'Project name').fill(`Kiosk ${sn}`);
    await press(page, 'Create');
    await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
    const another = page.waitForRequest(/\/devices\/add\//);
    await press(page, 'Try again');
    await another;
    page = await restart(page);
  });
  await step(page, 'goes on with the same project', async () => {
    await scan();
    await expect(page.getByText('This project was begun before.')).toBeVisible();
    await press(page, 'Create');
    await expect(page.getByRole('heading', { name: 'The cloud has taken the device' })).toBeVisible();
    const device = sim.world.devices.find(({ serialNumber }) => serialNumber === sn);
    expect(device?.networkName).toBe(`Kiosk ${sn}`);
  });
  await step(page, 'opens it', async () => {
    await press(page, 'Open the project');
    await expect(page.getByRole('button', { name: /^Devices online 0\/1/ })).toBeVisible();
  });
});

test('intl: a project begins with a gateway whose password is mistyped at first', async ({ browser }) => {
  const page = await browser.newPage({ baseURL: sim.url });
  const gateway = sim.world.devices.find(({ lanId, productType }) => lanId === 'cafe' && productType === 'VUX');
  Object.assign(gateway ?? {}, { networkId: '0', password: 'Gate-2026' });
  const type = async (password: string) => {
    await field(page, /^Device password/).fill(password);
    await press(page, 'Begin a project with it');
    await press(page, 'OK');
  };
  await begin(page, 'intl', await newAccount(page.request, 'intl'));
  await press(page, 'New project');
  await page.getByRole('button', { name: /^Scan a code/ }).click();
  await phone(page, 'camera', { show: `VU31;SN:${gateway?.serialNumber};MAC:0E8C40ABCDEF` });
  await step(page, 'mistypes the password', async () => {
    await type('Gate-2062');
    await field(page, 'Project name').fill('Gate cafe');
    await press(page, 'Create');
    await expect(page.getByText('The device refuses this password')).toBeVisible();
  });
  await step(page, 'types it anew', async () => {
    await press(page, 'Change');
    await type('Gate-2026');
    await expect(field(page, 'Project name')).toHaveValue('Gate cafe');
    await press(page, 'Create');
    await expect(page.getByRole('heading', { name: 'The cloud has taken the device' })).toBeVisible();
  });
});

test('default: the scanner for all codes opens the form for a device', async ({ page, request }) => {
  await begin(page, 'default', await newAccount(request, 'default'));
  await openTab(page, 'Me');
  await press(page, 'Scan a code');
  await phone(page, 'camera', { show: 'KIV24;SN:QKKIV00099999;MAC:0E8C40ABCDEF' });
  await step(page, 'reads a device', async () => {
    await expect(page.getByText('SN: QKKIV00099999')).toBeVisible();
    await expect(page.getByRole('button', { name: 'Begin a project with it' })).toBeEnabled();
  });
});

test('on site a new smart switch joins through the cloud, without its label', async ({ browser }) => {
  const page = await browser.newPage({ baseURL: sim.url });
  const { devices } = sim.world;
  // Turn the new device beside the network into a switch.
  const fresh = devices.find(({ lanId, networkId }) => lanId === 'office' && networkId === '0');
  Object.assign(fresh ?? {}, { productType: 'LOQ', productClass: 'LQ10-P', radios: [] });
  await begin(page, 'default', '19900000001', 'Network-2026');
  await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
  await openOnSite(page, 'Maple Street Office');
  await step(page, 'finds it among the notices', async () => {
    await press(page, /^New devices found/);
    await page.getByRole('button', { name: 'Take care of it' }).first().click();
    await press(page, 'Add to this project');
  });
  await step(page, 'adds it', async () => {
    await expect(page.getByRole('heading', { name: 'Add a device' })).toBeVisible();
    await press(page, 'OK');
    await expect(page.getByRole('heading', { name: 'The cloud has taken the device' })).toBeVisible();
    expect(fresh?.networkName).toBe('Maple Street Office');
  });
});

test('from afar, an access point of another project is found and joins', async ({ browser }) => {
  const page = await browser.newPage({ baseURL: sim.url });
  const moved = sim.world.devices.find(({ hostName }) => hostName === 'Old branch');
  await begin(page, 'intl', 'installer@example.com', 'Network-2026');
  await project(page, 'Maple Street Office').click();
  await press(page, /^Manage through the cloud/);
  await step(page, 'has the network searched', async () => {
    await press(page, 'Add a device');
    await page.getByRole('tab', { name: 'Enter by hand' }).click();
    await press(page, /^Devices outside this project/);
    await expect(page.getByText(`SN: ${moved?.serialNumber}`)).toBeVisible({ timeout: 30000 });
  });
  await step(page, 'adds it with its password', async () => {
    await press(page, 'Add to this project');
    await field(page, 'Device password').last().fill('Branch-2026');
    await press(page, 'Add');
    await expect(page.getByText('Added to this project')).toBeVisible({ timeout: 30000 });
    expect(moved?.networkName).toBe('Maple Street Office');
    await press(page, 'Back');
    await expect(page.getByText(`SN: ${moved?.serialNumber}`)).toBeHidden();
  });
});
