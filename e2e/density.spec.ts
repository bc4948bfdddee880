import { expect } from '@playwright/test';
import { answer, begin, field, isolatedWorld, openTool, phone, press, project, step, test } from './road';

const PASSWORD = 'Network-2026';

test.describe('a room with many clients', () => {
  const sim = isolatedWorld();

  test('is tested before the scheme is set up', async ({ browser }) => {
    test.slow();
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await step(page, 'goes to the site', async () => {
      await phone(page, 'wifi/join', { ssid: 'HarborView-Staff', password: 'Staff-2026' });
      await openTool(page, 'Density test');
      await answer(page, 'Switch over');
      await field(page, /password/i).fill(PASSWORD);
      await press(page, 'OK');
    });
    await step(page, 'chooses an access point', async () => {
      await press(page, 'Next');
      await page.getByRole('radio', { name: 'Floor 1 lobby' }).click();
    });
    await step(page, 'has a test Wi-Fi set up', async () => {
      await press(page, 'OK');
      await answer(page, 'Set it up');
      await expect(page.getByText('is being set up')).toBeVisible();
    });
    await step(page, 'joins it', async () => {
      await expect(page.getByText(/Join the Wi-\u2060?Fi "/)).toBeVisible();
    });
    await step(page, 'watches the test', async () => {
      await press(page, 'Start the test');
      await expect(page.getByText('Channel 36')).toBeVisible();
      await expect(page.getByRole('progressbar')).toHaveText(/^[3-9]\d\s%$/);
    });
    await step(page, 'reads what was measured', async () => {
      await expect(page.getByRole('heading', { name: 'The test is over' })).toBeVisible({ timeout: 40000 });
      await expect(page.getByText(/^6 channels measured at 5 GHz\./)).toBeVisible();
    });
    await step(page, 'tests again, in air that others have filled', async () => {
      const lan = sim.world.lans.find(({ id }) => id === 'hotel');
      if (lan) lan.documents.noisy = true;
      await press(page, 'Test again');
      await expect(page.getByText(/channels? measured at 5 GHz/)).toBeHidden();
      await expect(page.getByText(/channels? measured at 5 GHz/)).toBeVisible({ timeout: 60000 });
      await expect(page.getByText('89 %').last()).toBeVisible();
    });
  });
});
