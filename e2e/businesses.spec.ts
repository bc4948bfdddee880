import { expect, type Page } from '@playwright/test';
import { begin, field, isolatedWorld, press, project, step, test } from './road';

test.describe('what a network is divided into', () => {
  const sim = isolatedWorld({ forEach: true });

  const port = (page: Page, name: string) => page.getByRole('checkbox', { name: new RegExp(`^${name}(,|$)`) });

  /** Chooses the way of television from a port of the gateway to the reception. */
  const planTelevision = async (page: Page) => {
    await page.getByRole('tab', { name: 'IPTV' }).click();
    await press(page, 'Set it up');
    await port(page, 'LAN2').click();
    await press(page, /^Access points with a box/);
    await page.getByRole('checkbox', { name: /Reception/ }).click();
    await press(page, 'OK');
  };
  const openOffice = async (page: Page, edition: 'intl' | 'default' = 'intl') => {
    await begin(page, edition, edition === 'intl' ? 'installer@example.com' : '19900000001', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await press(page, /^Manage through the cloud/);
  };
  const seeItWork = async (page: Page) => {
    await expect(page.getByText('The change works on all devices')).toBeVisible({ timeout: 60000 });
    await press(page, 'Open the project');
  };

  test('the tills get a network of their own, over cables', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await openOffice(page);
    const tills = page.getByRole('button', { name: /^Tills/ });
    await step(page, 'sets it up with a port of the switch', async () => {
      await press(page, 'Add a wired network');
      await field(page, 'What it is for').fill('Tills');
      await press(page, 'Save');
      await expect(page.getByText('Choose at least one port.')).toBeVisible();
      await port(page, '5').click();
      await press(page, 'Save');
      await seeItWork(page);
      await expect(tills).toHaveAccessibleName(/VLAN 20/);
    });
    await step(page, 'adds the unmanaged switch in the shop', async () => {
      await tills.click();
      await expect(port(page, '5')).toBeChecked();
      await press(page, /^Devices/);
      await page.getByRole('radio', { name: 'List' }).click();
      await page.getByRole('checkbox', { name: /Unmanaged switch.*port 10/ }).click();
      await press(page, 'OK');
      await expect(port(page, '10')).toBeChecked();
      await press(page, 'Save');
      await seeItWork(page);
    });
    await step(page, 'deletes it', async () => {
      await tills.click();
      await press(page, 'Delete');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
      await seeItWork(page);
      await expect(page.getByRole('button', { name: 'Add a wired network' })).toBeVisible();
      await expect(tills).toBeHidden();
    });
  });

  test('television is in use, also if the installer goes back while it is being saved', async ({ browser }) => {
    const office = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001');
    if (office) office.sceneType = 'HOTEL';
    const page = await browser.newPage({ baseURL: sim.url });
    await openOffice(page);
    await planTelevision(page);
    await page.route(/\/cloud\//, async (route) => {
      await page.waitForTimeout(500);
      await route.continue();
    });
    await press(page, 'Save');
    await press(page, 'Back');
    await expect(page.getByRole('button', { name: 'Set it up' })).toBeVisible();
    await page.unrouteAll({ behavior: 'wait' });
    await expect(page.getByRole('switch', { name: /^Television/ })).toBeChecked({ timeout: 30000 });
  });

  test('a hotel gets television, and becomes an office again', async ({ browser }) => {
    const office = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001');
    if (office) office.sceneType = 'HOTEL';
    const page = await browser.newPage({ baseURL: sim.url });
    await openOffice(page);
    await step(page, 'brings it from the gateway to the reception', async () => {
      await planTelevision(page);
      await press(page, 'Save');
      await seeItWork(page);
      await expect(page.getByRole('switch', { name: /^Television/ })).toBeChecked();
      await expect(page.getByText('LAN2', { exact: true })).toBeVisible();
    });
    await step(page, 'chooses another scene', async () => {
      await page.getByRole('tab', { name: 'Settings' }).click();
      await expect(page.getByRole('radio', { name: 'Hotel' })).toBeChecked();
      await page.getByRole('radio', { name: 'Office' }).click();
      await press(page, 'Save');
      await expect(page.getByRole('tab', { name: 'Remote office' })).toBeVisible();
      expect(office?.sceneType).toBe('SMB');
    });
  });

  test('the map shows what is wrong, and has it repaired', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const map = page.frameLocator('iframe[src*=bizmap]');
    await openOffice(page, 'default');
    await press(page, 'Services');
    await step(page, 'finds the ports of a device', async () => {
      await map.getByRole('button', { name: /^Office switch/ }).click();
      await expect(page.getByRole('img', { name: '1, Connected' })).toBeVisible();
      await press(page, 'Close');
    });
    await step(page, 'repairs the visitors’ network', async () => {
      await page.getByRole('tab', { name: /^VLAN 30, .*Fault/ }).click();
      await map.getByRole('button', { name: /^Office gateway/ }).click();
      await press(page, 'What is wrong');
      await press(page, 'Repair it');
      await expect(page.getByText('Repaired')).toBeVisible();
      await expect(page.getByRole('tab', { name: 'VLAN 30, MapleStreet-Visitors', exact: true })).toBeVisible();
    });
    await step(page, 'gives it other addresses', async () => {
      await press(page, 'More');
      await page.getByRole('menuitem', { name: 'Addresses' }).click();
      await field(page, 'First address').fill('192.168.30.50');
      await press(page, 'Save');
      await seeItWork(page);
    });
    await step(page, 'has a second Wi-Fi there', async () => {
      await press(page, 'Services');
      await page.getByRole('tab', { name: /^VLAN 30/ }).click();
      await press(page, 'Add a Wi-Fi');
      await field(page, 'Wi-Fi name').fill('Lounge');
      await press(page, 'Save');
      await seeItWork(page);
    });
    await step(page, 'deletes it with both', async () => {
      await press(page, 'Services');
      await page.getByRole('tab', { name: /^VLAN 30/ }).click();
      await expect(page.getByText('192.168.30.50 ~ 192.168.30.254')).toBeVisible();
      await press(page, 'More');
      await page.getByRole('menuitem', { name: 'Delete' }).click();
      await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
      await seeItWork(page);
      await expect(page.getByRole('button', { name: /^MapleStreet VLAN 1|^MapleStreet / })).toBeVisible();
      await expect(page.getByRole('button', { name: /^(MapleStreet-Visitors|Lounge)/ })).toHaveCount(0);
    });
  });

  test('a film shows how to reach a recorder from afar, without blocking the page', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await openOffice(page, 'default');
    await page.getByRole('tab', { name: 'Remote access' }).click();
    await press(page, 'Set it up');
    await expect(page.getByRole('button', { name: 'Close the video' })).toBeVisible();
    await field(page, 'Name').click();
    await press(page, 'Back');
    await expect(page.getByRole('tab', { name: 'Remote access' })).toBeVisible();
  });
});
