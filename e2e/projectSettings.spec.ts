import { expect, type Page, test } from '@playwright/test';
import { type Simulator, startSimulator } from '../simulator/start';
import { begin, project, step } from './road';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const day = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true });

test.describe('small settings of a project', () => {
  let town: Simulator;
  test.beforeAll(async () => {
    town = await startSimulator({ speed: 5, devServer: process.env.BASE_URL });
  });
  test.afterAll(() => town.close());

  test('a network restarts at night, and no longer complains of its switches', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: town.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    const openRestart = async () => {
      await press(page, 'Timed restart');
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
      await press(page, 'Alarms');
      await page.getByRole('switch', { name: 'Switches' }).click();
      await press(page, 'Back');
      await press(page, 'Alarms');
      await expect(page.getByRole('switch', { name: 'Switches' })).not.toBeChecked();
      await expect(page.getByRole('switch', { name: 'Devices offline' })).toBeChecked();
    });
  });
});
