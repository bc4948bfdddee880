import { expect, type Page, test } from '@playwright/test';
import { acknowledge, begin, expireLogins, field, ownTown, phone, project, signIn, step } from './road';

const town = ownTown();

const DEVICES = 'Network-2026';
const OLDER = 'Maple Street Office';
const NEWER = 'Riverside inn';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();

/** With mobile data the phone reaches the cloud; without it only what is on its Wi-Fi. */
const mobileData = async (page: Page, on: boolean) => {
  const cloud = /^https?:\/\/[^/]+\/(cloud|pages)/;
  if (on) await page.unroute(cloud);
  else await page.route(cloud, (call) => call.abort());
  await phone(page, 'wifi/leave');
  await phone(page, 'cellular', { on });
};

const changeWifi = async (page: Page, name: string, password: string) => {
  await press(page, 'Wi-Fi');
  await page
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .last()
    .click();
  await field(page, 'Password').fill(password);
  await press(page, 'Save');
  await acknowledge(page, 'The Wi-Fi settings are saved');
};

const passwordsAt = (lan: string): string[] =>
  town.world.lans
    .find(({ id }) => id === lan)
    ?.documents.wireless.ssidList.map(({ password }: { password: string }) => password) ?? [];

test('default: what was done on site without Internet is in the cloud in the evening', async ({ browser }) => {
  test.setTimeout(240000);
  const page = await browser.newPage({ baseURL: town.url });
  await begin(page, 'default', '19900000001', DEVICES);
  await expect(project(page, OLDER)).toBeVisible();
  for (const lan of town.world.lans) lan.internet = false;
  await mobileData(page, false);

  await step(page, 'finds new devices', async () => {
    await press(page, 'New project');
    await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
    await press(page, 'The devices are ready');
    await press(page, 'Choose the Wi-Fi');
    await page
      .getByRole('dialog', { name: 'Wi-Fi', exact: true })
      .getByRole('button', { name: '@Tolvar-m7F3A' })
      .click();
    await expect(page.getByRole('heading', { name: 'Devices found: 4' })).toBeVisible({ timeout: 60000 });
  });
  await step(page, 'makes them a network', async () => {
    await press(page, 'Set up');
    await field(page, 'Project name').fill(NEWER);
    await field(page, 'Password of the devices').fill('Harbour-2026');
    await press(page, 'Next');
    await page.getByRole('button', { name: /^Kind of place/ }).click();
    await page.getByRole('dialog').getByText('Hotel', { exact: true }).click();
    await press(page, 'OK');
    await press(page, 'Next');
    await press(page, 'Create');
    await expect(page.getByText(/^Points once/)).toBeVisible({ timeout: 60000 });
    await press(page, 'Got it');
    await expect(page.getByText(/^The project is on this phone/)).toBeVisible();
  });
  await step(page, 'names its Wi-Fi', async () => {
    await press(page, 'Name the Wi-Fi');
    await field(page, 'Name').fill(NEWER);
    await field(page, 'Password').fill('flat white 7');
    await press(page, 'Save');
    await expect(page.getByText('Managed on site')).toBeVisible({ timeout: 60000 });
  });
  await step(page, 'gives the Wi-Fi another password', async () => {
    await changeWifi(page, NEWER, 'flat white 8');
    await expect(project(page, NEWER)).toContainText('Only on this phone');
    expect(passwordsAt('new')).toContain('flat white 8');
  });
  await step(page, 'learns on the way that his login has ended', async () => {
    await expireLogins(page.request, '19900000001');
    await mobileData(page, true);
    await expect(page.getByText(/^You are signed out/)).toBeVisible({ timeout: 30000 });
    await mobileData(page, false);
  });
  await step(page, 'opens an older project all the same', async () => {
    await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
    await project(page, OLDER).click();
    await press(page, 'Manage on site');
    await field(page, /password/i).fill(DEVICES);
    await press(page, 'OK');
    await expect(page.getByText('Managed on site').last()).toBeVisible({ timeout: 30000 });
    await press(page, 'Back');
  });
  await step(page, 'signs in at home, and sees that the cloud has everything', async () => {
    await mobileData(page, true);
    await page.getByRole('status').getByRole('button', { name: 'Sign in' }).click();
    await signIn(page, '19900000001');
    await expect(project(page, NEWER)).not.toContainText('Only on this phone', { timeout: 30000 });
    await expect(project(page, NEWER)).toHaveCount(1);
    await expect(project(page, OLDER)).toHaveCount(1);
    const made = town.world.networks.filter(({ name }) => name === NEWER);
    expect(made).toEqual([expect.objectContaining({ sceneType: 'HOTEL' })]);
    expect(town.world.devices.filter(({ networkId }) => networkId === made[0]?.lnid)).toHaveLength(4);
  });
});
