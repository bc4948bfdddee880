import { expect, type Page } from '@playwright/test';
import { uplinkRateOf } from '../simulator/cables';
import { type Simulator, startSimulator } from '../simulator/start';
import { begin, field, openTool, phone, press, project, restart, step, test } from './road';

const SITE = 'Maple Street Office';
const PASSWORD = 'Network-2026';

const openSite = async (page: Page, way: 'on site' | 'through the cloud') => {
  await project(page, SITE).click();
  await page.getByRole('button', { name: `Manage ${way}` }).click();
};

test.describe('an office', () => {
  let sim: Simulator;
  test.afterEach(() => sim.close());

  test('whose switch has a slow port: the speed test names the weak link', async ({ browser }) => {
    // The phone measures in real time.
    sim = await startSimulator({ devServer: process.env.BASE_URL });
    const { devices, newPhone } = sim.world;
    newPhone.near = ['office'];
    const office = devices.filter(({ lanId }) => lanId === 'office');
    const point = office.find(({ hostName }) => hostName === 'Open space');
    const port = devices
      .find(({ serialNumber }) => serialNumber === point?.parentSn)
      ?.ports.find(({ name }) => name === point?.parentPort);
    if (!point || !port) throw new Error('the access point hangs nowhere');
    port.speed = 10;
    expect(uplinkRateOf(sim.world, point)).toBe(10);
    // With this firmware the devices can't measure by themselves.
    for (const device of office) device.software = device.software.replace('B62P2', 'B9P2');

    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await step(page, 'opens the site on its Wi-Fi', async () => {
      await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
      await openSite(page, 'on site');
      await field(page, /password/i).fill(PASSWORD);
      await press(page, 'OK');
      await press(page, 'Speed test');
    });
    await step(page, 'measures the speed of the phone', async () => {
      await press(page, 'Start');
      // A busy machine serves a little less than the port carries.
      await expect(page.getByText(/^Your speed equals \d{1,2}M broadband$/)).toBeVisible({ timeout: 25000 });
    });
    await step(page, 'finds the weak link', async () => {
      await press(page, 'Find the weak link');
      await expect(page.getByRole('heading', { name: 'Weak link between gateway and access point' })).toBeVisible();
      await expect(page.getByText('Link speed 10 Mbps')).toBeVisible();
      await expect(page.getByText('replace the cable')).toBeVisible();
    });
  });

  test('with risks: the cloud repairs them while the phone is away', async ({ browser }) => {
    sim = await startSimulator({ speed: 5, devServer: process.env.BASE_URL });
    const point = sim.world.devices.find(({ hostName }) => hostName === 'Reception');
    for (const radio of point?.radios ?? []) radio.power = 25;
    let page = await (await browser.newContext({ baseURL: sim.url })).newPage();
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await step(page, 'checks the site', async () => {
      await openSite(page, 'through the cloud');
      await openTool(page, 'Smart check');
      await press(page, 'Check now');
      await expect(page.getByRole('progressbar', { name: 'Checking the project' })).toBeVisible();
      await expect(page.getByRole('heading', { name: 'Crowded channels' })).toBeVisible();
    });
    const [check] = sim.world.networks.find(({ name }) => name === SITE)?.documents.riskChecks ?? [];
    await step(page, 'begins the repair', async () => {
      await press(page, 'Repair');
      await expect.poll(() => check.repairs.length).toBe(2);
      // The cloud begins the repair some time after it has accepted it.
      await expect(page.getByRole('progressbar', { name: 'Repairing' })).toBeVisible();
      // Keep it running until the user is back.
      check.repairs[0].ends = Number.POSITIVE_INFINITY;
    });
    await step(page, 'opens the application again and finds the repair under way', async () => {
      page = await restart(page);
      await openSite(page, 'through the cloud');
      await openTool(page, 'Smart check');
      await page.getByRole('button', { name: /^Last check/ }).click();
      await press(page, 'Risks');
      await expect(page.getByRole('progressbar', { name: 'Repairing' })).toBeVisible();
    });
    await step(page, 'reads what is left to do by hand', async () => {
      check.repairs[0].ends = sim.world.clock.now();
      await expect(page.getByText('1 left to do by hand')).toBeVisible();
      await expect(page.getByRole('heading', { name: 'Wi-Fi without a password' })).toBeVisible();
    });
  });
});
