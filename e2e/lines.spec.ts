import { type Browser, expect, type Page } from '@playwright/test';
import { acknowledge, begin, field, isolatedWorld, openTool, project, step, test } from './road';

const OFFICE = 'Maple Street Office';
const PASSWORD = 'Network-2026';

const openLines = async (page: Page, road: 'Manage on site' | 'Manage through the cloud', password?: string) => {
  await project(page, OFFICE).click();
  await page.getByRole('button', { name: road }).click();
  if (password) {
    await field(page, /password/i).fill(password);
    await page.getByRole('button', { name: 'OK', exact: true }).click();
  }
  await openTool(page, 'Internet access');
};

const save = (page: Page) => page.getByRole('button', { name: 'Save', exact: true }).click();

test.describe('the lines of an office', () => {
  // All clients there use these lines, so each test has a world of its own.
  const sim = isolatedWorld({ forEach: true });
  test.beforeEach(() => {
    sim.world.newPhone.ssid = 'MapleStreet';
  });

  const openPage = (browser: Browser) => browser.newPage({ baseURL: sim.url });

  test('it gets a second line, though the answer is lost', async ({ browser }) => {
    const page = await openPage(browser);
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await step(page, 'adds a line through the cloud', async () => {
      await openLines(page, 'Manage through the cloud');
      await page.getByRole('radio', { name: 'Two lines' }).click();
      await page.getByRole('radio', { name: 'PPPoE' }).last().click();
      await save(page);
      await expect(page.getByRole('alert').last()).toContainText('WAN1');
      await field(page, 'Account').fill("maple's@isp");
      await field(page, 'Password').fill('line "2"');
    });
    await step(page, 'saves it, and the answer never arrives', async () => {
      await page.route(/\/webcli\/execcli/, async (route) => {
        if (!/dev_config set/.test(route.request().postData() ?? '')) return route.continue();
        await route.fetch();
        await route.abort();
      });
      await save(page);
      await page.getByRole('button', { name: 'Change', exact: true }).click();
      await acknowledge(page, 'The lines are set');
      await page.unrouteAll();
    });
    await step(page, 'sees that they share the load', async () => {
      await page.getByRole('tab', { name: 'Internet lines' }).click();
      await expect(page.getByRole('switch', { name: 'Share the load among the lines' })).toBeChecked();
    });
    await step(page, 'finds both on site', async () => {
      await page.getByRole('button', { name: 'Back' }).last().click();
      await openLines(page, 'Manage on site', PASSWORD);
      await expect(page.getByRole('radio', { name: 'Two lines' })).toBeChecked();
      await expect(field(page, 'Account')).toHaveValue("maple's@isp");
    });
    const gateway = sim.world.devices.find(({ productClass }) => productClass === 'VU32');
    expect(gateway?.documents).toMatchObject({
      network: { wan: [{ proto: 'dhcp' }, { proto: 'pppoe', password: 'line "2"' }] },
      mllb: { enable: '1', intf_cnt: 2 },
    });
  });

  test('the speed of a line is set, which the gateway did not know', async ({ browser }) => {
    const gateway = sim.world.devices.find(({ productClass }) => productClass === 'VU32');
    Object.assign(gateway?.documents ?? {}, { flowctrl: { tcSwitch: 'off', list: [] } });
    const page = await openPage(browser);
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await project(page, OFFICE).click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await step(page, 'sets the speed', async () => {
      await openTool(page, 'Bandwidth');
      await page.getByRole('switch').click();
      await field(page, 'Download').fill('250');
    });
    await step(page, 'saves it', async () => {
      await save(page);
      await expect(page.getByText('It works within a minute')).toBeVisible();
    });
    expect(gateway?.documents.flowctrl).toMatchObject({ tcSwitch: 'on', list: [{ downloadBand: '250' }] });
  });
});
