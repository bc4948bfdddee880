import { expect } from '@playwright/test';
import { begin, field, project, step, test } from './road';

const HOTEL = 'Harbor View Hotel';
const PASSWORD = 'Network-2026';

const visits = [
  { edition: 'intl', installer: 'installer@example.com', road: 'cloud', name: 'Core switch', ports: 28 },
  { edition: 'default', installer: '19900000001', road: 'site', name: 'Floor 2 switch', ports: 26 },
] as const;

for (const { edition, installer, road, name, ports } of visits) {
  test(`${edition}, ${road}: a switch shows its ports and what they do`, async ({ page }) => {
    await begin(page, edition, installer, PASSWORD);
    await step(page, 'opens the switch from the list', async () => {
      await project(page, HOTEL).click();
      if (road === 'cloud') {
        await page.getByRole('button', { name: 'Manage through the cloud' }).click();
      } else {
        await page.getByRole('button', { name: 'Manage on site' }).click();
        await field(page, /password/i).fill(PASSWORD);
        await page.getByRole('button', { name: 'OK', exact: true }).click();
      }
      await page.getByRole('button', { name: 'Switches, ' }).click();
      await page.getByRole('button', { name }).click();
      await expect(page.getByText(`${ports} ports`)).toBeVisible();
    });
    await step(page, 'chooses a port on the panel', async () => {
      await page.getByRole('checkbox', { name: /^3, Linked/ }).click();
      await expect(page.getByText('Port 3', { exact: true })).toBeVisible();
    });
    if (road === 'cloud') {
      await step(page, 'sees its VLAN, and where to change it', async () => {
        await page.getByRole('button', { name: 'VLAN Access · 1' }).click();
        await expect(page.getByRole('button', { name: 'VLAN VLAN 1' })).toBeVisible();
        await page.getByRole('button', { name: 'Back' }).last().click();
      });
    }
    await step(page, 'looks at its details', async () => {
      await page.getByRole('button', { name: 'Details and settings' }).click();
      await expect(page.getByText('Packets sent')).toBeVisible();
      await expect(page.getByText('1000 Mbps', { exact: true })).toBeVisible();
    });
    if (road === 'cloud') {
      await step(page, 'describes the port', async () => {
        await page.getByRole('button', { name: 'Port description' }).click();
        await page.getByRole('textbox').last().fill('Reception');
        await page.getByRole('button', { name: 'OK', exact: true }).click();
        await expect(page.getByRole('heading', { name: 'Reception' })).toBeVisible();
      });
    }
    await step(page, 'comes back to the panel', async () => {
      await page.getByRole('button', { name: 'Back' }).last().click();
      if (road === 'cloud') await expect(page.getByRole('button', { name: /^Reception/ })).toBeVisible();
      await expect(page.getByRole('checkbox', { name: /^3, Linked/ })).toBeChecked();
    });
    await step(page, 'sees all ports in a list', async () => {
      await page.getByRole('button', { name: 'Show all ports' }).click();
      await expect(page.getByText(`Port ${ports}`, { exact: true })).toBeVisible();
    });
  });
}
