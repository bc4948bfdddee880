import { expect, type Page } from '@playwright/test';
import { begin, field, isolatedWorld, openOnSite, phone, press, project, step, test } from './road';

test.describe('the plan of a network', () => {
  const sim = isolatedWorld({ forEach: true });

  const openOffice = async (page: Page) => {
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
  };
  const seeItWork = async (page: Page) => {
    await expect(page.getByText('The change works on all devices')).toBeVisible({ timeout: 60000 });
    await press(page, 'Open the project');
  };

  test('gets a Wi-Fi for the tills, which moves to the visitors and goes again', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await openOffice(page);
    const tills = page.getByRole('button', { name: /^Tills/ });

    await step(page, 'adds it', async () => {
      await press(page, 'Add a Wi-Fi');
      await field(page, /^Wi-Fi name/).fill('Tills');
      await press(page, 'Save');
      await seeItWork(page);
      await expect(tills).toHaveAccessibleName(/VLAN 20/);
    });
    await step(page, 'takes the addresses of the VLAN that it moves to', async () => {
      await tills.click();
      await field(page, 'VLAN').fill('30');
      await press(page, 'Save');
      await press(page, 'Take them');
      await expect(field(page, 'First address')).toHaveValue('192.168.30.2');
      await press(page, 'Save');
      await seeItWork(page);
      await expect(tills).toHaveAccessibleName(/VLAN 30/);
    });
    await step(page, 'deletes it', async () => {
      await tills.click();
      await press(page, 'Delete');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
      await seeItWork(page);
      await expect(page.getByRole('button', { name: /^MapleStreet-Visitors/ })).toBeVisible();
      await expect(tills).toBeHidden();
    });
  });

  test('gives the Wi-Fi another name, by which the phone finds the network on site', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await openOffice(page);
    await step(page, 'renames it', async () => {
      await press(page, /^MapleStreet /);
      await field(page, /^Wi-Fi name/).fill('Maple Office');
      await press(page, 'Save');
      await seeItWork(page);
      await press(page, 'Back');
    });
    await step(page, 'is let in from it', async () => {
      await phone(page, 'wifi/join', { ssid: 'Maple Office', password: 'Maple-2026' });
      await openOnSite(page, 'Maple Street Office');
      await expect(page.getByText('All are online')).toBeVisible();
    });
  });

  test('gets a Wi-Fi for visitors as a programme', async ({ browser }) => {
    const office = sim.world.lans.find(({ id }) => id === 'office');
    office?.documents.wireless.ssidList.splice(1);
    const page = await browser.newPage({ baseURL: sim.url });
    await openOffice(page);
    await step(page, 'sets it up', async () => {
      await page.getByRole('tab', { name: 'Guest Wi-Fi' }).click();
      await press(page, 'Set it up');
      await field(page, /^Wi-Fi name/).fill('Visitors');
      await press(page, 'Save');
      await seeItWork(page);
      await expect(page.getByRole('switch', { name: 'Guest Wi-Fi' })).toBeChecked();
    });
    await step(page, 'finds it apart from the others', async () => {
      await page.getByRole('tab', { name: 'Network', exact: true }).click();
      await expect(page.getByRole('button', { name: /^Visitors/ })).toHaveAccessibleName(/VLAN 80/);
    });
  });
});
