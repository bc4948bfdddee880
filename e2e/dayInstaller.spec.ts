import { expect, type Page } from '@playwright/test';
import { acknowledge, begin, field, isolatedWorld, openTool, phone, press, project, step, test } from './road';

const HOTEL = 'Lindenhof Hotel';
const ADMIN = ['installer@example.com', 'Network-2026'] as const;

const openAfar = async (page: Page, name: string) => {
  await project(page, name).click();
  await press(page, /^Manage through the cloud/);
};
const seeItWork = async (page: Page) => {
  await expect(page.getByText('The change works on all devices')).toBeVisible({ timeout: 60000 });
  await press(page, 'Open the project');
};

test.describe('an installer with twenty sites', () => {
  const sim = isolatedWorld({ site: 'large', networks: 14 });

  test('builds a hotel, from the boxes to the hand-over', async ({ browser }) => {
    test.setTimeout(240000);
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', ...ADMIN);
    await step(page, 'finds the new devices', async () => {
      await press(page, 'New project');
      await press(page, /^Join the Wi-Fi/);
      await press(page, 'The devices are ready');
      await press(page, 'Add another');
      await press(page, /@Tolvar-m7F3A/);
      await expect(page.getByRole('heading', { name: '4 devices found' })).toBeVisible({ timeout: 60000 });
    });
    await step(page, 'makes them a hotel', async () => {
      await press(page, 'Set up');
      await field(page, 'Project name').fill(HOTEL);
      await field(page, 'Password of the devices').fill('Lindenhof-2026');
      await press(page, /^Scene/);
      await page.getByRole('radio', { name: 'Hotel' }).click();
      await press(page, 'OK');
      await press(page, 'Next');
      await press(page, 'Create');
      await press(page, 'Got it');
    });
    await step(page, 'names its Wi-Fi', async () => {
      await press(page, 'Name the Wi-Fi');
      await field(page, 'Name').fill('Lindenhof');
      await field(page, 'Password').fill('Garden-2026');
      await press(page, 'Save');
      await expect(page.getByText('Managed on site')).toBeVisible({ timeout: 60000 });
    });
    await step(page, 'measures it where the guests arrive', async () => {
      await press(page, 'Acceptance check');
      await press(page, 'Start walking');
      await press(page, 'Test speed here');
      await field(page, 'Name of this spot').fill('Reception', { timeout: 60000 });
      await press(page, 'Keep and walk on');
      await press(page, 'See the report');
      await expect(page.getByText('Reception', { exact: true })).toBeVisible();
      await press(page, 'Back');
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'keeps the guests apart', async () => {
      await openAfar(page, HOTEL);
      await page.getByRole('tab', { name: 'Guest Wi-Fi' }).click();
      await press(page, 'Set it up');
      await field(page, 'Wi-Fi name').fill('Lindenhof Guests');
      await press(page, 'Save');
      await seeItWork(page);
      await page.getByRole('tab', { name: 'Network', exact: true }).click();
      await expect(page.getByRole('button', { name: /^Lindenhof Guests.*VLAN 80/ })).toBeVisible();
    });
    await step(page, 'gives the cameras a port of their own', async () => {
      await press(page, 'Add a wired network');
      await field(page, 'What it is for').fill('Cameras');
      await page.getByRole('checkbox', { name: /^4(,|$)/ }).click();
      await press(page, 'Save');
      await seeItWork(page);
      await expect(page.getByRole('button', { name: /^Cameras.*VLAN/ })).toBeVisible();
    });
    await step(page, 'has the report for the owner', async () => {
      await openTool(page, 'Delivery report');
      await press(page, 'See the report');
      const report = page.frameLocator('iframe').last();
      await expect(report.getByRole('img', { name: HOTEL }).first()).toBeVisible({ timeout: 40000 });
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'hands it over to her', async () => {
      await openTool(page, 'Hand over to the customer');
      await field(page, /^The customer's account/).fill('owner@example.com');
      let leave = () => {};
      const hasLeft = new Promise<void>((resolve) => {
        leave = resolve;
      });
      await page.route(/proxy/, async (route) => {
        if (/cooperate\/transfer/.test(route.request().postData() ?? '')) await hasLeft;
        await route.continue();
      });
      await press(page, 'Hand over');
      await page.getByRole('alertdialog').getByRole('button').last().click();
      await press(page, 'Back');
      leave();
      await acknowledge(page, 'Handed over to owner@example.com');
      const owner = sim.world.accounts.find(({ account }) => account === 'owner@example.com');
      const hotel = () => sim.world.networks.find(({ name }) => name === HOTEL);
      await expect.poll(() => hotel()?.tenantId).toBe(owner?.defaultTenantId);
    });
  });

  test('finds what is wrong, and mends it from afar', async ({ browser }) => {
    test.setTimeout(240000);
    const hall = sim.world.devices.find(({ lanId, hostName }) => lanId === 'many-7' && hostName === 'Hall');
    Object.assign(hall ?? {}, { documents: { fault: ['B'] } });
    const room = sim.world.devices.find(({ hostName }) => hostName === 'Floor 1 room 101');
    Object.assign(room ?? {}, { status: 'OFF', documents: { fault: ['B'] } });
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', ...ADMIN);
    await step(page, 'finds the sites that have alarms', async () => {
      await press(page, 'Alarms');
      await page.getByRole('radio', { name: 'With alarms' }).click();
      await press(page, 'OK');
      await expect(project(page, 'Maple Hotel 2')).toBeHidden();
    });
    await step(page, 'finds the device and the cause', async () => {
      await openAfar(page, 'Hill Hotel 8');
      await press(page, 'Find out why');
      await expect(page.getByText('It gets no IP address')).toBeVisible({ timeout: 45000 });
    });
    await step(page, 'goes on to the device, and sees it come back', async () => {
      await press(page, /^Hall/);
      await expect(page.getByText('This device is offline')).toBeVisible();
      Object.assign(hall ?? {}, { status: 'ON', documents: {} });
      await expect(page.getByText('This device is offline')).toBeHidden({ timeout: 30000 });
      for (let i = 0; i < 3; i++) await press(page, 'Back');
    });
    await step(page, 'restarts an access point that has hung', async () => {
      await openAfar(page, 'Harbor View Hotel');
      await press(page, /^Devices online/);
      await press(page, /^Floor 1 room 101/);
      await press(page, 'Restart');
      const question = page.getByRole('alertdialog');
      await expect(question).toContainText('Floor 1 switch cuts its power');
      await press(page, 'Restart');
      await expect(page.getByText('Floor 1 room 101 is back')).toBeVisible({ timeout: 40000 });
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'starts a frozen camera again', async () => {
      await press(page, /^Cameras/);
      await press(page, /^Entrance camera.*Offline$/);
      await press(page, 'Restart the camera');
      await acknowledge(page, 'cut off from power');
      await expect(page.getByText('The camera is online again.')).toBeVisible({ timeout: 40000 });
      await press(page, 'Back');
      await press(page, 'Back');
    });
  });

  test('upgrades a site, and shares it with a colleague', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', ...ADMIN);
    await step(page, 'upgrades the access points', async () => {
      await page.getByRole('searchbox', { name: 'Search projects' }).fill('harbor view');
      await openAfar(page, 'Harbor View Hotel');
      await press(page, 'Firmware upgrade');
      await press(page, 'Upgrade now');
      await expect(page.getByRole('heading', { name: 'Last upgrade' })).toBeVisible({ timeout: 90000 });
      await press(page, 'Back');
    });
    await step(page, 'invites him', async () => {
      await press(page, 'Share the project');
      await press(page, 'Invite somebody');
      await press(page, 'Copy');
      await expect(page.getByText('Copied')).toBeVisible();
    });
    const { text } = await phone(page, 'clipboard');
    const otherPage = await (await browser.newContext({ baseURL: sim.url })).newPage();
    await step(otherPage, 'who finds it among his own', async () => {
      await begin(otherPage, 'intl', 'colleague@example.com', 'Network-2026');
      await phone(otherPage, 'clipboard', { text });
      await otherPage.reload();
      await press(otherPage, 'Accept the project');
      await expect(project(otherPage, 'Harbor View Hotel')).toBeVisible();
    });
  });
});
