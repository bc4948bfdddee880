import { expect, type Page } from '@playwright/test';
import { answer, begin, field, isolatedWorld, openTool, press, project, step, test } from './road';

const PASSWORD = 'Network-2026';

test.describe('who may use the Internet', () => {
  const sim = isolatedWorld();

  const openOffice = async (page: Page) => {
    await project(page, 'Maple Street Office').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
  };
  const rules = () => {
    const lan = sim.world.lans.find(({ id }) =>
      sim.world.devices.some((device) => device.networkId === 'maplestreet001' && device.lanId === id),
    );
    return lan?.documents.accessCtrl?.list ?? [];
  };

  test('one client has no Internet on workdays and at night', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await step(page, 'chooses a client', async () => {
      await openOffice(page);
      await openTool(page, 'Access rules');
      await page
        .getByRole('button', { name: /No rules/ })
        .first()
        .click();
      await expect(page.getByText('No times yet')).toBeVisible();
    });
    await step(page, 'adds the workdays', async () => {
      await press(page, 'Add time');
      await page.getByRole('radio', { name: 'Workdays' }).click();
      await press(page, 'OK');
      await expect(page.getByText('00:00 ~ 23:59')).toBeVisible();
    });
    await step(page, 'adds the nights of his own', async () => {
      await press(page, 'Add time');
      await page.getByRole('radio', { name: 'Own times' }).click();
      await press(page, 'OK');
      await press(page, 'Save');
      await expect(page.getByRole('button', { name: /~/ })).toHaveCount(2);
    });
    expect(rules()).toMatchObject([{ tmngtName: '工作日' }, { tmngtName: 'SELF_DEFINED' }]);
    await step(page, 'deletes the workdays', async () => {
      await page.getByRole('button', { name: /00:00 ~ 23:59/ }).click();
      await press(page, 'Delete');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
      await expect(page.getByRole('button', { name: /~/ })).toHaveCount(1);
    });
    await step(page, 'sees it among the clients', async () => {
      await press(page, 'Back');
      await expect(page.getByRole('button', { name: /No Internet now/ })).toBeVisible();
    });
  });

  test('games are blocked for a range of addresses', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await step(page, 'begins a rule', async () => {
      await openOffice(page);
      await openTool(page, 'Block apps');
      await press(page, 'Add');
      await field(page, 'Addresses').fill('192.168.110.50-192.168.110.20');
      await press(page, 'Save');
      await expect(page.getByRole('alert')).toContainText('must not be below');
      await field(page, 'Addresses').fill('192.168.110.20-192.168.110.50');
    });
    await step(page, 'chooses the games', async () => {
      await page.getByRole('button', { name: /^Applications/ }).click();
      await page.getByRole('checkbox', { name: /^Games/ }).click();
      await press(page, 'Open Games');
    });
    await step(page, 'takes the rule over', async () => {
      await press(page, 'Done');
      await page.route(/execcli/, (route) => route.fulfill({ json: { code: 5, msg: 'The gateway is busy' } }));
      await press(page, 'Save');
      await expect(page.getByText('The gateway is busy')).toBeVisible();
      await page.unrouteAll();
      await press(page, 'Save');
      await expect(page.getByText(/Blockfall, Star Miners/)).toBeVisible();
    });
    await step(page, 'allows everything again', async () => {
      await press(page, 'Clear');
      await expect(page.getByText(/^Delete all rules/)).toBeVisible();
      await answer(page, 'Clear');
      await expect(page.getByText('Nothing is blocked')).toBeVisible();
    });
  });

  test('a search can be ended when few clients are left', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await step(page, 'searches for a phone', async () => {
      await openOffice(page);
      await press(page, /^Clients now/);
      await page.getByRole('searchbox').fill('Emma');
      await page.getByRole('button', { name: /^Emma/ }).click();
    });
    await step(page, 'comes back when most have left', async () => {
      const { lanId } = sim.world.devices.find((device) => device.networkId === 'maplestreet001') ?? {};
      const otherClients = sim.world.clients.filter(
        (client) => client.lanId === lanId && client.online && !/^Emma/.test(client.name),
      );
      for (const client of otherClients.slice(5)) client.online = false;
      // The list is read again only after some seconds.
      await page.waitForTimeout(5000);
      await press(page, 'Back');
      await page.getByRole('searchbox').fill('');
      await expect(page.getByRole('searchbox')).toBeHidden();
      await expect(page.getByRole('button', { name: otherClients[0]?.name })).toBeVisible();
    });
  });
});
