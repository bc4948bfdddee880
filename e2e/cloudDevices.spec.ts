import { expect, type Page } from '@playwright/test';
import { type Simulator, startSimulator } from '../simulator/start';
import type { Device } from '../simulator/world';
import { acknowledge, begin, field, press, project, step, test } from './road';

const SITE = 'Science Museum';
const PASSWORD = 'Network-2026';

const answer = (page: Page, name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();
const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { name, exact: true }).last();

const openSite = async (page: Page) => {
  await begin(page, 'intl', 'installer@example.com', PASSWORD);
  await project(page, SITE).click();
  await press(page, /^Manage through the cloud/);
};

test.describe('devices of the enterprise family, shown from the cloud', () => {
  let sim: Simulator;
  test.beforeAll(async () => {
    sim = await startSimulator({ speed: 5, site: 'kuma', devServer: process.env.BASE_URL });
  });
  test.afterAll(() => sim.close());
  const device = (name: string) => sim.world.devices.find(({ hostName }) => hostName === name) as Device;

  test('a camera that sends nothing is found and restarted; an access point leaves', async ({ browser }) => {
    test.slow();
    const page = await browser.newPage({ baseURL: sim.url });
    await openSite(page);
    await step(page, 'sees that one camera port of the switch has a fault', async () => {
      await press(page, /^Switches, /);
      await press(page, /Gallery switch/);
      await expect(page.getByText('Ports with a fault (1)')).toBeVisible();
    });
    const silent = sim.world.clients.find(
      ({ lanId, kind, online }) => lanId === 'museum' && kind === 'camera' && !online,
    );
    await step(page, 'opens the port, and restarts its power, which wakes the camera', async () => {
      await press(page, new RegExp(`IPC ?${silent?.ip}`));
      await expect(page.getByText('Fault', { exact: true })).toBeVisible();
      await press(page, 'Restart PoE');
      await answer(page, 'Restart');
      if (silent) silent.online = true;
      await answer(page, 'Got it');
      await expect(page.getByText('Fault', { exact: true })).toBeHidden();
      await press(page, 'Back');
    });
    await step(page, 'names the switch', async () => {
      await press(page, 'Rename the device');
      await field(page, /./).last().fill('  Hall switch ');
      await press(page, 'OK');
      await expect(heading(page, 'Hall switch')).toBeVisible();
      expect(device('Hall switch')).toBeTruthy();
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'reads on in the log of an access point', async () => {
      await press(page, /^AP-K4, /);
      await press(page, /Planetarium/);
      const stopped = page.getByText('Device restarted');
      await expect(page.getByText('Device online').first()).toBeVisible();
      await expect(stopped).toBeHidden();
      await press(page, 'More');
      await expect(stopped).toBeVisible();
    });
    await step(page, 'takes it out of the project', async () => {
      const { serialNumber } = device('Planetarium');
      await press(page, 'Remove from project');
      await answer(page, 'Remove');
      await expect(heading(page, 'Planetarium')).toBeHidden();
      expect(sim.world.devices.find((otherDevice) => otherDevice.serialNumber === serialNumber)?.networkId).toBe('0');
    });
  });

  test('the cloud learns the password of a gateway, and changes it', async ({ browser }) => {
    test.slow();
    const router = device('Museum router');
    router.documents.verify = 'VERIFIED_PWD_ERR';
    const page = await browser.newPage({ baseURL: sim.url });
    await openSite(page);
    const enter = async (password: string) => {
      await page.getByRole('textbox').last().fill(password);
      await press(page, 'OK');
    };
    await step(page, 'is asked at once, and a wrong password changes nothing', async () => {
      await press(page, /^KOV200-P, /);
      await press(page, /Museum router/);
      await enter('Wrong-2026');
      await acknowledge(page, 'refuses this password');
      await expect(heading(page, 'Museum router')).toBeVisible();
    });
    await step(page, 'enters the right one, and is back at the project', async () => {
      await press(page, 'Enter it');
      await enter(` ${PASSWORD} `);
      await expect(heading(page, SITE)).toBeVisible();
      expect(router.documents.verify).toBeUndefined();
    });
    await step(page, 'gives the gateway a new password', async () => {
      await press(page, /^KOV200-P, /);
      await press(page, /Museum router/);
      await press(page, 'Device password');
      await enter('short');
      await acknowledge(page, '8 to 30 characters');
      await press(page, 'Device password');
      await enter('Museum-2027');
      await acknowledge(page, 'new device password');
      expect(router.password).toBe('Museum-2027');
    });
    await step(page, 'looks at its ports', async () => {
      await page.getByRole('tab', { name: 'Ports' }).click();
      await expect(page.getByText('WAN').first()).toBeVisible();
    });
  });
});
