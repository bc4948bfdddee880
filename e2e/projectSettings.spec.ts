import { expect, type Page } from '@playwright/test';
import { answer, begin, isolatedWorld, openOnSite, openTool, phone, press, project, step, test } from './road';

const day = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true });

test.describe('small settings of a project', () => {
  const sim = isolatedWorld();

  test('a network restarts at night, and no longer complains of its switches', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    const openRestart = async () => {
      await openTool(page, 'Timed restart');
      await press(page, 'Next');
    };
    await step(page, 'lets it restart on two nights', async () => {
      await openRestart();
      await page.getByRole('switch', { name: 'Restart regularly' }).click();
      await day(page, 'Fri').click();
      await press(page, 'Save');
      await openRestart();
      await expect(day(page, 'Mon')).toBeChecked();
      await expect(day(page, 'Fri')).toBeChecked();
      await press(page, 'Back');
    });
    await step(page, 'switches an alarm off', async () => {
      await openTool(page, 'Alarms');
      await page.getByRole('switch', { name: 'Switches' }).click();
      await press(page, 'Back');
      await openTool(page, 'Alarms');
      await expect(page.getByRole('switch', { name: 'Switches' })).not.toBeChecked();
      await expect(page.getByRole('switch', { name: 'Devices offline' })).toBeChecked();
    });
  });

  test('a score is explained, and devices are counted only while they can be', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await step(page, 'asks why the project has its score', async () => {
      await page.getByRole('button', { name: /^Project state/ }).click();
      await page.frameLocator('iframe[src*=score]').getByText('Examine the network').click();
      await expect(page.frameLocator('iframe[src*=diagnose]').getByText('The Internet line is fine')).toBeVisible();
    });
    await step(page, 'goes back with the browser, first within the web page', async () => {
      const goBack = () => page.evaluate(() => history.back());
      const readsOn = () => page.frames().some((frame) => frame.url().includes('page=2'));
      await page
        .frameLocator('iframe[src*=diagnose]')
        .locator('body')
        .evaluate(() => location.assign(`${location.href}&page=2`));
      await expect.poll(readsOn).toBe(true);
      await page.frameLocator('iframe[src*=diagnose]').getByText('The Internet line is fine').waitFor();
      await goBack();
      await expect.poll(readsOn).toBe(false);
      await page.frameLocator('iframe[src*=diagnose]').getByText('The Internet line is fine').waitFor();
      await goBack();
      await expect(page).toHaveTitle('Network score');
      await goBack();
      await expect(page).toHaveTitle('Harbor View Hotel');
    });
    await step(page, 'sees a device come back', async () => {
      await openTool(page, 'Monitor');
      await expect(page.getByText('27', { exact: true }).last()).toBeVisible();
      const away = sim.world.devices.find(
        ({ status, networkId }) => networkId === 'harborview0001' && status === 'OFF',
      );
      Object.assign(away ?? {}, { status: 'ON' });
      await expect(page.getByText('28', { exact: true }).last()).toBeVisible({ timeout: 30000 });
    });
    await step(page, 'loses the connection', async () => {
      await page.context().setOffline(true);
      await expect(page.getByText(/^Its state now is not known/).last()).toBeVisible({ timeout: 40000 });
    });
  });

  test('a form with changes closes only after the user has confirmed it', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    const forms = [
      { tool: 'Local network', name: 'Give out addresses' },
      { tool: 'Internet access', name: 'VLAN tag' },
      { tool: 'Bandwidth', name: 'Share the speed fairly' },
      { tool: 'Wi-Fi', row: /^MapleStreet /, name: 'Hide the name' },
    ];
    for (const { tool, row, name } of forms) {
      const open = async () => {
        await openTool(page, tool);
        if (row) await press(page, row);
      };
      const change = page.getByRole('switch', { name });
      await step(page, `goes back from ${tool}`, async () => {
        await open();
        const wasOn = await change.isChecked();
        await change.click();
        await press(page, 'Back');
        await answer(page, 'Cancel');
        await expect(change).toBeChecked({ checked: !wasOn });
        await press(page, 'Back');
        await answer(page, 'Leave');
        if (row) await press(page, 'Back');
        await open();
        await expect(change).toBeChecked({ checked: wasOn });
        await press(page, 'Back');
        await expect(change).toBeHidden();
        if (row) await press(page, 'Back');
      });
    }
  });

  test('television goes through an access point', async ({ browser }) => {
    const [point] = sim.world.devices.filter(
      ({ networkId, productType }) => networkId === 'maplestreet001' && productType === 'KIV',
    );
    Object.assign(point ?? {}, {
      productType: 'HUX',
      productClass: 'HUX30',
      software: 'AP_3.0(1)B11P28, Release(05232710)',
    });
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
    await openOnSite(page, 'Maple Street Office');
    await step(page, 'opens the line', async () => {
      await openTool(page, 'Television');
      await page.getByRole('switch', { name: 'Television line' }).click();
    });
    await step(page, 'chooses the access point', async () => {
      await page.getByRole('checkbox').first().click();
      await press(page, 'Save');
      await openTool(page, 'Television');
      await expect(page.getByRole('checkbox').first()).toBeChecked();
    });
  });
});
