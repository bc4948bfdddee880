import { expect, test } from '@playwright/test';
import { begin, field, ownTown, project, step } from './road';

test.describe('the plan of a network', () => {
  const town = ownTown();

  test('gets a Wi-Fi for the tills, which moves to the visitors and goes again', async ({ browser }) => {
    test.slow();
    const page = await browser.newPage({ baseURL: town.url });
    const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await press('Manage through the cloud');
    const tills = page.getByRole('button', { name: /^Tills/ });
    const seeItWork = async () => {
      await expect(page.getByText('The change works on all devices')).toBeVisible({ timeout: 60000 });
      await press('Open the project');
    };

    await step(page, 'adds it', async () => {
      await press('Add a Wi-Fi');
      await field(page, /^Wi-Fi name/).fill('Tills');
      await press('Save');
      await seeItWork();
      await expect(tills).toHaveAccessibleName(/VLAN 20/);
    });
    await step(page, 'takes the addresses of the VLAN that it moves to', async () => {
      await tills.click();
      await field(page, 'VLAN').fill('30');
      await press('Save');
      await press('Take them');
      await expect(field(page, 'First address for devices')).toHaveValue('192.168.30.2');
      await press('Save');
      await seeItWork();
      await expect(tills).toHaveAccessibleName(/VLAN 30/);
    });
    await step(page, 'deletes it', async () => {
      await tills.click();
      await press('Delete');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
      await seeItWork();
      await expect(page.getByRole('button', { name: /^MapleStreet-Visitors/ })).toBeVisible();
      await expect(tills).toBeHidden();
    });
  });
});
