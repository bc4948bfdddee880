import { expect } from '@playwright/test';
import { begin, field, isolatedWorld, newAccount, phone, press, project, restart, step, test } from './road';

const sim = isolatedWorld();

test('a project made on a full phone is kept once the user has made room', async ({ browser }) => {
  test.setTimeout(300000);
  let page = await (await browser.newContext({ baseURL: sim.url })).newPage();
  await page.addInitScript(() => {
    const put = IDBObjectStore.prototype.put;
    IDBObjectStore.prototype.put = function (this: IDBObjectStore, ...entry: Parameters<typeof put>) {
      if ('isFull' in window) throw new DOMException('no room', 'QuotaExceededError');
      return put.apply(this, entry);
    };
  });
  await begin(page, 'intl', await newAccount(page.request, 'intl'));
  for (const lan of sim.world.lans) lan.internet = false;
  const cloud = /^https?:\/\/[^/]+\/(cloud|pages)/;
  await page.context().route(cloud, (call) => call.abort());
  await phone(page, 'wifi/leave');
  await phone(page, 'cellular', { on: false });

  await step(page, 'finds new devices', async () => {
    await press(page, 'New project');
    await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
    await press(page, 'The devices are ready');
    await press(page, 'Choose the Wi-Fi');
    await page
      .getByRole('dialog', { name: 'Wi-Fi', exact: true })
      .getByRole('button', { name: /^@Tolvar/ })
      .first()
      .click();
    await expect(page.getByRole('heading', { name: '4 devices found' })).toBeVisible({ timeout: 60000 });
  });
  const warning = page.getByRole('alert').filter({ hasText: /^This phone could not store the project/ });
  await step(page, 'makes them a network, which the phone refuses to keep', async () => {
    await press(page, 'Set up');
    await field(page, 'Project name').fill('Riverside inn');
    await field(page, 'Password of the devices').fill('Harbour-2026');
    await page.getByRole('button', { name: /^Scene/ }).click();
    await page.getByRole('dialog').getByText('Hotel', { exact: true }).click();
    await press(page, 'OK');
    await press(page, 'Next');
    await page.evaluate(() => Object.assign(window, { isFull: true }));
    await press(page, 'Create');
    const question = page.getByRole('alertdialog').filter({ hasText: 'cannot note the new password' });
    await question.getByRole('button', { name: 'Cancel' }).click({ timeout: 30000 });
    expect(sim.world.devices.some(({ password }) => password === 'Harbour-2026')).toBe(false);
    await press(page, 'Create');
    await question.getByRole('button', { name: 'Go on anyway' }).click({ timeout: 30000 });
    await expect(warning).toBeVisible({ timeout: 60000 });
    await expect(page.getByText(/^The project is on this phone/)).toBeHidden();
    await press(page, 'Name the Wi-Fi');
    await expect(page.getByRole('button', { name: 'Go on anyway' })).toBeVisible();
    await press(page, 'Cancel');
    await warning.getByText('Try again').click();
    await expect(warning.getByText('Try again')).toBeVisible();
  });
  await step(page, 'makes room', async () => {
    // Both at once: with room, the application may store the project by itself before the press.
    await warning.getByText('Try again').evaluate((button) => {
      Reflect.deleteProperty(window, 'isFull');
      (button as HTMLElement).click();
    });
    await expect(page.getByText(/^The project is on this phone/)).toBeVisible();
    await expect(warning).toBeHidden();
  });
  page = await restart(page);
  await expect(project(page, 'Riverside inn')).toContainText('Only on this phone', { timeout: 30000 });
});
