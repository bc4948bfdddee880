import { expect, type Page } from '@playwright/test';
import {
  acknowledge,
  begin,
  expireLogins,
  field,
  isolatedWorld,
  newAccount,
  openOnSite,
  openTool,
  phone,
  press,
  project,
  restart,
  signIn,
  step,
  test,
} from './road';

// Each test begins with the same new devices.
const sim = isolatedWorld({ forEach: true });

const DEVICE_PASSWORD = 'Network-2026';
const OLDER_PROJECT = 'Maple Street Office';
const NEWER_PROJECT = 'Riverside inn';

/** Switches mobile data on or off. Without it the phone reaches only the devices on its Wi-Fi. */
const mobileData = async (page: Page, on: boolean) => {
  const cloud = /^https?:\/\/[^/]+\/(cloud|pages)/;
  if (on) await page.context().unroute(cloud);
  else await page.context().route(cloud, (call) => call.abort());
  await phone(page, 'wifi/leave');
  await phone(page, 'cellular', { on });
};

const leaveInternet = async (page: Page) => {
  for (const lan of sim.world.lans) lan.internet = false;
  await mobileData(page, false);
};

const findDevices = async (page: Page) => {
  await press(page, 'New project');
  await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
  await press(page, 'The devices are ready');
  await press(page, 'Choose the Wi-Fi');
  await page.getByRole('dialog', { name: 'Wi-Fi', exact: true }).getByRole('button', { name: '@Tolvar-m7F3A' }).click();
  await expect(page.getByRole('heading', { name: '4 devices found' })).toBeVisible({ timeout: 60000 });
};

const makeNetwork = async (page: Page, edition: 'intl' | 'default') => {
  await press(page, 'Set up');
  await field(page, 'Project name').fill(NEWER_PROJECT);
  await field(page, 'Password of the devices').fill('Harbour-2026');
  if (edition === 'default') await press(page, 'Next');
  await page.getByRole('button', { name: /^Scene/ }).click();
  await page.getByRole('dialog').getByText('Hotel', { exact: true }).click();
  await press(page, 'OK');
  await press(page, 'Next');
  await press(page, 'Create');
  await expect(page.getByText(/^The project is on this phone/)).toBeVisible({ timeout: 60000 });
};

const nameWifi = async (page: Page) => {
  await press(page, 'Name the Wi-Fi');
  await field(page, 'Name').fill(NEWER_PROJECT);
  await field(page, 'Password').fill('flat white 7');
  await press(page, 'Save');
  await expect(page.getByText('Managed on site')).toBeVisible({ timeout: 60000 });
};

const expectInCloud = async (page: Page) => {
  // The phone sends a project again after a minute at most.
  await expect(project(page, NEWER_PROJECT)).not.toContainText('Only on this phone', { timeout: 65000 });
  await expect(project(page, NEWER_PROJECT)).toHaveCount(1);
  const made = () => sim.world.networks.filter(({ name }) => name === NEWER_PROJECT);
  await expect.poll(made).toEqual([expect.objectContaining({ sceneType: 'HOTEL' })]);
  expect(sim.world.devices.filter(({ networkId }) => networkId === made()[0]?.lnid)).toHaveLength(4);
};

const changeWifi = async (page: Page, name: string, password: string) => {
  await openTool(page, 'Wi-Fi');
  await page
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .last()
    .click();
  await field(page, 'Password').fill(password);
  await press(page, 'Save');
  await acknowledge(page, 'The Wi-Fi settings are saved');
};

const passwordsAt = (lan: string): string[] =>
  sim.world.lans
    .find(({ id }) => id === lan)
    ?.documents.wireless.ssidList.map(({ password }: { password: string }) => password) ?? [];

const openSwitch = async (page: Page) => {
  await page.getByRole('button', { name: 'LQ5-P, 1 of 1 online' }).click();
  await page.getByRole('button', { name: /^LQ5-P.* Switch/ }).click();
  await expect(page.getByText('5 ports')).toBeVisible();
};

const days = [
  { edition: 'default', installer: '19900000001' },
  { edition: 'intl', installer: 'installer@example.com' },
] as const;

for (const { edition, installer } of days) {
  test(`${edition}: changes made on site without Internet reach the cloud in the evening`, async ({ browser }) => {
    test.setTimeout(300000);
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, edition, installer, DEVICE_PASSWORD);
    await expect(project(page, OLDER_PROJECT)).toBeVisible();
    await leaveInternet(page);

    await step(page, 'finds new devices', () => findDevices(page));
    await step(page, 'makes them a network', () => makeNetwork(page, edition));
    await step(page, 'names its Wi-Fi', () => nameWifi(page));
    await step(page, 'gives a port of the switch a VLAN', async () => {
      await openSwitch(page);
      await press(page, 'VLANs');
      await press(page, 'OK');
      await expect(page.getByText('Manage VLANs')).toBeVisible({ timeout: 30000 });
      await page.getByRole('checkbox', { name: /^5, / }).click();
      await field(page, 'VLAN').fill('20');
      await press(page, 'Save');
      await expect(page.getByText('Manage VLANs')).toBeHidden({ timeout: 30000 });
      await page.getByRole('checkbox', { name: /^5, / }).click();
      await page.getByRole('button', { name: 'Details and settings' }).click();
      await expect(page.getByText('20', { exact: true }).last()).toBeVisible();
      await press(page, 'Back');
    });
    await step(page, 'tests the cables', async () => {
      await press(page, 'Cable test');
      await press(page, 'Start the test');
      await press(page, 'OK');
      await expect(page.getByText('The cable is in good condition').first()).toBeVisible({ timeout: 60000 });
      for (const _ of ['switch', 'devices', 'project']) await press(page, 'Back');
    });
    await step(page, 'gives the Wi-Fi another password', async () => {
      await changeWifi(page, NEWER_PROJECT, 'flat white 8');
      await expect(project(page, NEWER_PROJECT)).toContainText('Only on this phone');
      expect(passwordsAt('new')).toContain('flat white 8');
    });
    await step(page, 'learns on the way that his login has ended', async () => {
      await expireLogins(page.request, installer);
      await mobileData(page, true);
      await expect(page.getByText(/^You are signed out/)).toBeVisible({ timeout: 30000 });
      await mobileData(page, false);
    });
    await step(page, 'opens an older project all the same', async () => {
      await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
      await openOnSite(page, OLDER_PROJECT);
      await expect(page.getByText('Managed on site').last()).toBeVisible({ timeout: 30000 });
      await expect(page.getByText(/Project state, interference and trends appear once/)).toBeVisible();
      await expect(page.getByText('This could not be read')).toBeHidden();
      await press(page, 'Back');
    });
    await step(page, 'signs in at home, and sees that the cloud has everything', async () => {
      await mobileData(page, true);
      await page.getByRole('status').getByRole('button', { name: 'Sign in' }).click();
      await signIn(page, installer);
      await expectInCloud(page);
      await expect(project(page, OLDER_PROJECT)).toHaveCount(1);
    });
  });
}

test('intl: a first project is made without Internet, and kept after a restart', async ({ browser }) => {
  test.setTimeout(300000);
  let page = await (await browser.newContext({ baseURL: sim.url })).newPage();
  await begin(page, 'intl', await newAccount(page.request, 'intl'));
  await leaveInternet(page);
  page = await restart(page);

  await step(page, 'finds new devices', () => findDevices(page));
  await step(page, 'makes them a network', () => makeNetwork(page, 'intl'));
  await step(page, 'names its Wi-Fi', () => nameWifi(page));
  page = await restart(page);
  await step(page, 'finds everything still there', async () => {
    await expect(project(page, NEWER_PROJECT)).toContainText('Only on this phone');
    await project(page, NEWER_PROJECT).click();
    await expect(page.getByText('Managed on site')).toBeVisible({ timeout: 60000 });
    await expect(page.getByRole('button', { name: 'LQ5-P, 1 of 1 online' })).toBeVisible();
    expect(passwordsAt('new')).toContain('flat white 7');
    await press(page, 'Back');
  });
  await step(page, 'has Internet again, and the cloud gets it all', async () => {
    // The application hears of the phone's connection only a second after its start.
    await page.waitForResponse(/\/phone\/happenings/);
    await mobileData(page, true);
    await expectInCloud(page);
  });
});
