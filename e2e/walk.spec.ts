import { expect } from '@playwright/test';
import { begin, field, isolatedWorld, phone, press, project, restart, step, test } from './road';

const PASSWORD = 'Network-2026';

test.describe('the acceptance check', () => {
  const sim = isolatedWorld();

  test('ends with a report for the customer', async ({ browser }) => {
    test.slow();
    let page = await (await browser.newContext({ baseURL: sim.url })).newPage();
    const points = sim.world.devices.filter(({ lanId, radios }) => lanId === 'office' && radios.length);
    const standBeside = (index: number) => phone(page, 'walk', { past: [points[index]?.serialNumber] });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await step(page, 'opens the check on site', async () => {
      await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
      await standBeside(0);
      await project(page, 'Maple Street Office').click();
      await page.getByRole('button', { name: 'on site' }).click();
      await field(page, /password/i).fill(PASSWORD);
      await press(page, 'OK');
      await press(page, 'Acceptance check');
    });
    await step(page, 'walks to the next access point', async () => {
      await press(page, 'Start walking');
      await expect(page.getByText(/^-\d+\sdBm$/)).toBeVisible();
      await standBeside(1);
      await expect(page.getByText('1 change of access point so far')).toBeVisible();
    });
    await step(page, 'tests the speed there', async () => {
      await press(page, 'Test speed here');
      await field(page, 'Name of this spot').fill('Reception', { timeout: 60000 });
      await press(page, 'Keep and walk on');
    });
    await step(page, 'goes on after the application has ended', async () => {
      page = await restart(page);
      await project(page, 'Maple Street Office').click();
      await page.getByRole('button', { name: 'on site' }).click();
      await press(page, 'Acceptance check');
      await page.getByRole('button', { name: /^Go on with the last walk/ }).click();
      await expect(page.getByText(/^-\d+\sdBm$/)).toBeVisible();
    });
    await step(page, 'reads the report, and sends it', async () => {
      await press(page, 'See the report');
      await expect(page.getByRole('heading', { name: /^The Wi-Fi (is|needs)/ })).toBeVisible();
      await expect(page.getByText('Reception', { exact: true })).toBeVisible();
      await page.getByRole('button', { name: /^Reception/ }).click();
      await expect(page.getByRole('heading', { name: 'Interference by channel' })).toBeVisible();
      await press(page, 'Back');
      await press(page, 'Send the report');
      await expect(page.getByText('Share to')).toBeVisible();
    });
    await step(page, 'finds it again later', async () => {
      await press(page, 'Close');
      await press(page, 'Back');
      await page.getByRole('button', { name: /^Report of the last check/ }).click();
      await expect(page.getByText('Reception', { exact: true })).toBeVisible();
    });
  });
});
