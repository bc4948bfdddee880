import { expect, type Page } from '@playwright/test';
import { acknowledge, begin, isolatedWorld, press, project, step, test } from './road';

const show = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

/** Shows the network, and then a programme again, which is read anew. */
const returnTo = async (page: Page, name: string) => {
  await show(page, 'Network');
  await expect(page.getByRole('button', { name: /^Devices online/ })).toBeVisible();
  await show(page, name);
};

const openProject = async (page: Page, name: string) => {
  await begin(page, 'intl', 'installer@example.com', 'Network-2026');
  await project(page, name).click();
  await page.getByRole('button', { name: 'Manage through the cloud' }).click();
};

test.describe('a depot with two Internet lines', () => {
  const sim = isolatedWorld({ site: 'twoLines' });
  const depot = () => sim.world.networks.find(({ lnid }) => lnid === 'twinrivers0001');

  test('shares their load, gives the office its own and is told when one is full', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await openProject(page, 'Twin Rivers Depot');
    await step(page, 'shares the load', async () => {
      await show(page, 'Internet lines');
      await press(page, 'Set it up');
      await expect(page.getByText('WAN1(wan1)_WAN1')).toBeVisible();
      await expect(page.getByText(/↑\d+\.\d\d\s% ↓\d+\.\d\d\s%/)).toHaveCount(2);
    });
    const balancing = page.getByRole('switch', { name: 'Share the load among the lines' });
    await step(page, 'goes on doing so while the gateway is away', async () => {
      const gateway = sim.world.devices.find(({ hostName }) => hostName === 'Depot gateway');
      Object.assign(gateway ?? {}, { status: 'OFF' });
      await balancing.click();
      await acknowledge(page, 'offline');
      await expect(balancing).toBeChecked();
      Object.assign(gateway ?? {}, { status: 'ON' });
    });
    await step(page, 'stops sharing it', async () => {
      await balancing.click();
      await expect(page.getByRole('button', { name: 'Set it up' })).toBeVisible();
    });
    await step(page, 'gives the office a line of its own', async () => {
      await show(page, 'Routes');
      await press(page, 'Set it up');
      await page.getByRole('alertdialog').getByRole('button').last().click();
      await page.getByRole('button', { name: /^Office/ }).click();
      await page.getByRole('radio', { name: /^WAN1/ }).click();
      await press(page, 'OK');
      await press(page, 'Save');
      await expect(page.getByText('goes out by WAN1')).toBeVisible();
      expect(depot()?.documents.policyRoutes).toMatchObject([{ lanDesc: 'Office', wanAlias: 'WAN1' }]);
    });
    await step(page, 'gives it back to all', async () => {
      await page.getByRole('switch', { name: 'Lines by network' }).click();
      await press(page, 'Switch off');
      await expect(page.getByRole('button', { name: 'Set it up' })).toBeVisible();
      expect(depot()?.documents.policyRoutes).toEqual([]);
    });
    await step(page, 'is told when a line is nearly full', async () => {
      await show(page, 'Bandwidth alarm');
      await press(page, 'Set it up');
      await page.getByRole('textbox').first().fill('90');
    });
    await step(page, 'sees the traffic of each', async () => {
      await press(page, 'Save');
      await press(page, 'WAN(wan)_WAN');
      await page.getByRole('radio', { name: 'WAN1' }).click();
      await press(page, 'OK');
      await expect(page.getByText('203.0.113.41')).toBeVisible();
    });
    await step(page, 'is no longer warned', async () => {
      await page.getByRole('switch', { name: 'Warn when a line is nearly full' }).click();
      await press(page, 'Switch off');
      await expect(page.getByRole('button', { name: 'Set it up' })).toBeVisible();
    });
    await step(page, 'has the speed shared fairly', async () => {
      await show(page, 'Bandwidth');
      await press(page, 'Set it up');
      await page.getByRole('switch').click();
      await press(page, 'Save');
      await expect(page.getByText('Speed of the lines')).toBeVisible();
      await expect(page.getByRole('button', { name: 'Internet line WAN1' })).toBeVisible();
    });
    await step(page, 'stops sharing it fairly', async () => {
      await page.getByRole('switch', { name: 'Share the speed fairly' }).click();
      await press(page, 'Switch off');
      await expect(page.getByRole('button', { name: 'Set it up' })).toBeVisible();
    });
  });

  test('a clinic is reached from outside, until that is switched off', async ({ browser }) => {
    const router = sim.world.devices.find(({ hostName }) => hostName === 'Clinic-router');
    const vpn = {
      vpdnEnalbe: true,
      ipLocalPool: '192.168.2.2 192.168.2.254',
      ipcpDns: '192.168.30.1',
      ikePrePassword: 'Clinic-Key-2026',
      ipsecIntfAlais: 'Gi0/4',
    };
    Object.assign(router?.documents ?? {}, { vpn, vpnUsers: [{ username: 'ward-1', pswPlaintext: 'Ward-2026' }] });
    const page = await browser.newPage({ baseURL: sim.url });
    await openProject(page, 'Riverside Clinic');
    await step(page, 'sees how to connect', async () => {
      await show(page, 'Remote office');
      await expect(page.getByText('198.51.100.27')).toBeVisible();
      await expect(page.getByText('Clinic-Key-2026')).toBeHidden();
    });
    await step(page, 'learns that the line has got another account, and that no user can connect', async () => {
      Object.assign(router?.documents.interfaces.wan[0], { name: 'Di1', type: 'pppoe' });
      await returnTo(page, 'Remote office');
      await expect(page.getByText(/^Nobody can connect now/)).toBeVisible();
    });
    await step(page, 'is not told that it is closed while the cloud is silent', async () => {
      await page.route(/\/proxy\//, (route) => route.abort());
      await returnTo(page, 'Remote office');
      await expect(page.getByText('This may be out of date')).toBeVisible();
      await expect(page.getByRole('switch', { name: 'Remote access' })).toBeChecked();
      await page.unrouteAll();
    });
    await step(page, 'closes it', async () => {
      await page.getByRole('switch', { name: 'Remote access' }).click();
      await press(page, 'Switch off');
      await expect(page.getByRole('button', { name: 'Set it up' })).toBeVisible();
      expect(router?.documents.vpn).toEqual({ ...vpn, vpdnEnalbe: false });
    });
  });
});
