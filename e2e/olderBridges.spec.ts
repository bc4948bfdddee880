import { expect, type Page } from '@playwright/test';
import type { Device } from '../simulator/world';
import {
  begin,
  expireLogins,
  field,
  isolatedWorld,
  newAccount,
  openTab,
  phone,
  press,
  project,
  restart,
  step,
  test,
} from './road';

const time = '2020-03-04 10:20:30';
const entry = (end: string, role: string) => ({ sn: end, mac: `16:B9:60:00:${end}`, role, groupId: 'a' });
const head = { ...entry('3C:31', 'AP'), deviceAliasName: 'Tower', kestropassword: 'Yard-2020', deviceType: 'PYK01' };
/** What the phone holds from an earlier version. */
const older = [
  {
    ...{ projectName: 'Old yard', time, group: { a: { time, groupName: 'Gate' } } },
    info: { '1': head, '2': { ...entry('3C:32', 'CPE'), deviceType: 'PYK01', cameras: ['192.168.62.101'] } },
  },
];

const keep = (page: Page, key: string, text: string) =>
  page.evaluate(
    ([name, value]) =>
      new Promise<void>((resolve) => {
        const opening = indexedDB.open('keyval-store');
        opening.onsuccess = () => {
          const writing = opening.result.transaction('keyval', 'readwrite');
          writing.objectStore('keyval').put(value, name);
          writing.oncomplete = () => resolve();
        };
      }),
    [key, text],
  );

test.describe('an older bridge project', () => {
  const sim = isolatedWorld({ site: 'bridges' });

  test("taken over from an earlier version's storage", async ({ browser }) => {
    test.setTimeout(120000);
    let page = await (await browser.newContext({ baseURL: sim.url })).newPage();
    const account = await newAccount(page.request, 'intl');
    await begin(page, 'intl', account);
    await step(page, 'finds it in the list after the update', async () => {
      await keep(page, 'records:NetBridge', JSON.stringify(older));
      page = await restart(page);
      await expect(project(page, 'Old yard')).toBeVisible();
      page = await restart(page);
      await expect(project(page, 'Old yard')).toHaveCount(1);
    });
    await step(page, 'sees its links', async () => {
      await project(page, 'Old yard').click();
      await expect(page.getByText('Recorder end: 1 | Camera end: 1')).toBeVisible();
    });
    await step(page, 'finds the bridges as they were', async () => {
      await page.getByRole('button', { name: /^Ping/ }).click();
      await expect(page.getByText('Tower')).toBeVisible();
      await expect(page.getByText('PYK01 3C32')).toBeVisible();
      await press(page, 'Back');
    });
    await step(page, 'gives it another name', async () => {
      await press(page, 'Rename the project');
      await page.getByRole('dialog').getByRole('textbox').fill('Back yard');
      await press(page, 'OK');
      await press(page, 'Back');
      await expect(project(page, 'Back yard')).toBeVisible();
      page = await restart(page);
      await expect(project(page, 'Back yard')).toBeVisible();
    });
    await step(page, 'comes to it also when his login has ended', async () => {
      await expireLogins(page.request, account);
      await openTab(page, 'Me');
      await expect(page.getByText('You have been signed out. Sign in again.')).toBeVisible();
      page = await restart(page);
      await project(page, 'Back yard').click();
      await expect(page.getByText('Recorder end: 1 | Camera end: 1')).toBeVisible();
    });
  });

  test('begun with a bridge of an older model', async ({ browser }) => {
    test.setTimeout(120000);
    const page = await browser.newPage({ baseURL: sim.url });
    const choose = async (ssid: string) => {
      const wifis = page.getByRole('dialog', { name: 'Wi-Fi', exact: true });
      await wifis.getByRole('button', { name: ssid }).click();
    };
    await begin(page, 'intl', await newAccount(page.request, 'intl'));
    await step(page, 'joins the Wi-Fi of the bridge', async () => {
      await press(page, 'New project');
      await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
      await press(page, 'The devices are ready');
      await press(page, 'Add another');
      await choose('@Tolvar-b3C31');
      await page.getByRole('alertdialog').getByRole('button').click();
    });
    await step(page, 'names the project, and is told what comes next', async () => {
      await field(page, 'Name of the project').fill('Mill');
      await press(page, 'Create');
      await press(page, 'Add a bridge');
      await press(page, 'Scan the code');
    });
    const bridge = (end: string) => sim.world.devices.find(({ mac }) => mac.endsWith(end)) as Device;
    const scan = ({ serialNumber, mac }: Device) =>
      phone(page, 'camera', { show: `https://x.example/b?s=${serialNumber}&d=PYK01&m=${mac.replaceAll(':', '')}` });
    const [head, far] = [bridge('3C:31'), bridge('3C:32')];
    await step(page, 'scans the code, and sees the other end', async () => {
      await scan(head);
      await press(page, 'Connect');
      await expect(page.getByText('Not set up')).toBeVisible();
      await press(page, 'Set it up');
      await expect(field(page, 'IP address')).toHaveValue(head.ip);
    });
    await step(page, 'sets it up', async () => {
      await press(page, 'Next');
      await field(page, 'Where the bridge stands').fill('Tower');
      await press(page, 'Done');
      await expect(page.getByText('At least 6 letters and digits, nothing else.')).toBeVisible();
      await field(page, 'New password of the bridge').fill('Mill2026');
      await press(page, 'Done');
      await expect(page.getByText('“Tower” is set up')).toBeVisible();
      expect(head).toMatchObject({ hostName: 'Tower', password: 'Mill2026' });
    });
    await step(page, 'goes on with the other end', async () => {
      await press(page, 'Next bridge');
      await scan(far);
      await press(page, 'Connect');
      await press(page, 'Choose the Wi-Fi');
      await choose('@Tolvar-b3C32');
      await press(page, 'Set it up');
      await press(page, /^Cameras behind it/);
      await field(page, 'Address of a camera').fill('192.168.62.101');
      await press(page, 'Save');
      await page.getByRole('radio', { name: 'By DHCP' }).click();
      await page.getByRole('radio', { name: 'Fixed' }).click();
      await field(page, 'IP address').fill('192.168.62.60');
    });
    await step(page, 'keeps what he typed while the phone was on another Wi-Fi', async () => {
      await press(page, /^Cameras behind it/);
      await phone(page, 'wifi/leave');
      await press(page, 'Save');
      await press(page, 'Cancel');
      await expect(page.getByRole('button', { name: /^Cameras behind it.*1$/ })).toBeVisible();
      await expect(field(page, 'IP address')).toHaveValue('192.168.62.60');
    });
    await step(page, 'sets it up too', async () => {
      await phone(page, 'wifi/join', { ssid: '@Tolvar-b3C32' });
      await press(page, 'Next');
      await field(page, 'Where the bridge stands').fill('Gate');
      await field(page, 'New password of the bridge').fill('Mill2026');
      await press(page, 'Done');
      await expect(page.getByText('The bridges that it is linked with are set up as well.')).toBeVisible();
      expect(far).toMatchObject({ hostName: 'Gate', password: 'Mill2026', ip: '192.168.62.60' });
    });
    await step(page, 'tests the link', async () => {
      await press(page, 'Done');
      await press(page, /^Test this link/);
      await press(page, 'Test');
      await expect(page.getByText('All of them answer')).toBeVisible();
      await expect(page.getByText('Answers', { exact: true })).toHaveCount(3);
      await press(page, 'Back');
    });
    await step(page, 'pings an address from a bridge', async () => {
      await press(page, /^Gate/);
      await press(page, 'Ping');
      await field(page, 'Address').fill('192.168.62.9');
      await press(page, 'Ping');
      await expect(page.getByText('No answer')).toBeVisible();
      await press(page, 'Back');
    });
    await step(page, 'gives it another password', async () => {
      await press(page, 'Settings');
      await field(page, 'New password').fill('Gate2027');
      await press(page, 'Save');
      await expect(page.getByRole('heading', { name: 'Gate' })).toBeVisible();
      expect(far.password).toBe('Gate2027');
      far.sessions.clear();
      await press(page, 'Settings');
      await expect(field(page, 'IP address')).toHaveValue('192.168.62.60');
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'lets the network give the other end its address', async () => {
      await phone(page, 'wifi/join', { ssid: '@Tolvar-b3C31' });
      await press(page, /^Tower/);
      await press(page, 'Settings');
      await page.getByRole('radio', { name: 'By DHCP' }).click();
      await press(page, 'Save');
      await press(page, 'Save');
      await expect(page.getByRole('heading', { name: 'Tower' })).toBeVisible();
      await press(page, 'Back');
    });
    await step(page, 'tests the link without that end, and a camera is off', async () => {
      const camera = sim.world.clients.find(({ ip }) => ip === '192.168.62.101');
      if (camera) camera.online = false;
      await press(page, /^Test this link/);
      await press(page, 'Test');
      await expect(page.getByText('Not all cameras answer')).toBeVisible();
      await expect(page.getByText('All bridges do.')).toBeHidden();
    });
  });
});
