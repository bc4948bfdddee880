import { expect, type Page } from '@playwright/test';
import { acknowledge, begin, field, isolatedWorld, press, project, step, test } from './road';

test.describe('cameras and recorders', () => {
  const sim = isolatedWorld();

  const openHotel = async (page: Page) => {
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Harbor View Hotel').click();
    await press(page, /^Manage through the cloud/);
  };

  test('an offline camera is found, and the power of its port restarted', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await openHotel(page);
    await step(page, 'sees which camera is offline', async () => {
      await press(page, 'Cameras');
      await expect(page.getByRole('button', { name: /^Entrance camera.*Offline$/ })).toBeVisible();
    });
    await step(page, 'opens it', async () => {
      await press(page, /^Entrance camera.*Offline$/);
      await expect(page.getByText('This camera is offline.', { exact: false })).toBeVisible();
      await expect(page.getByText('4.8 W')).toBeVisible();
    });
    await step(page, 'restarts it', async () => {
      await press(page, 'Restart the camera');
      await acknowledge(page, 'cut off from power');
      await expect(page.getByText('The camera starts again.', { exact: false })).toBeVisible();
    });
    await step(page, 'sees it come back', async () => {
      await expect(page.getByText('The camera is online again.')).toBeVisible({ timeout: 30000 });
    });
    await step(page, 'finds all cameras online', async () => {
      await press(page, 'Back');
      await expect(page.getByRole('button', { name: /^Entrance camera.*Online$/ }).first()).toBeVisible();
      await expect(page.getByRole('button', { name: /Offline$/ })).toHaveCount(0);
    });
  });

  test('a recorder shows its cameras, and its web page can be opened by a link', async ({ browser }) => {
    test.slow();
    const recorder = sim.world.clients.find(({ kind, lanId }) => kind === 'nvr' && lanId === 'hotel');
    const page = await browser.newPage({ baseURL: sim.url });
    await openHotel(page);
    await step(page, 'has the cameras looked after', async () => {
      await page.getByRole('tab', { name: 'Cameras' }).click();
      await press(page, 'Set it up');
      await page.getByRole('tab', { name: 'Recorders' }).click();
      await press(page, 'Set it up');
      await expect(field(page, /^Address in the network/)).toBeVisible();
    });
    await step(page, 'is told what is missing', async () => {
      await press(page, 'Save');
      await expect(page.getByText('Enter the user name of the recorder')).toBeVisible();
    });
    await step(page, 'tells how to sign in to the recorder', async () => {
      await field(page, /^Name/).fill('Reception');
      await field(page, /^Address in the network/).fill(`${recorder?.ip}`);
      await field(page, /^User name/).fill('admin');
      await field(page, /^Password/).fill('Network-2026');
      await page.getByRole('combobox', { name: 'Maker' }).click();
      await page.getByRole('radio', { name: 'Velwick' }).click();
      await press(page, 'OK');
    });
    await step(page, 'agrees that the cloud does so', async () => {
      await press(page, 'Save');
      await expect(page.getByRole('heading', { name: 'Before you add a recorder' })).toBeVisible();
    });
    await step(page, 'sees that it is saved', async () => {
      await press(page, 'Agree');
      await expect(page.getByText(/^Saved. Signing in/)).toBeVisible();
    });
    await step(page, 'sees its cameras', async () => {
      await expect(page.getByRole('heading', { name: 'Reception' })).toBeVisible();
      await expect(page.getByRole('button', { name: /^Back yard/ })).toBeVisible();
    });
    await step(page, 'makes a link to its page', async () => {
      await page.getByRole('switch', { name: 'Remote access' }).click();
      await expect(page.getByText(/^Open until/)).toBeVisible();
    });
    await step(page, 'looks at that page', async () => {
      const [opened] = await Promise.all([page.waitForEvent('popup'), press(page, 'Open page')]);
      await expect(opened.getByRole('heading', { name: 'Recorder' })).toBeVisible();
      await opened.close();
    });
    await step(page, 'closes it again', async () => {
      await page.getByRole('switch', { name: 'Remote access' }).click();
      await expect(page.getByText(/^Open until/)).toBeHidden();
    });
    await step(page, 'finds its cameras among all others, too', async () => {
      await page.getByRole('tab', { name: 'Network', exact: true }).click();
      await press(page, 'Cameras');
      await page.getByRole('tab', { name: 'On recorders' }).click();
      await expect(page.getByRole('button', { name: /^Back yard/ })).toBeVisible();
    });
    await step(page, 'gives a password that the recorder refuses, and the right one again', async () => {
      await press(page, 'Manage recorders');
      await field(page, /^Password/).fill('guessed');
      await press(page, 'Save and get the cameras');
      await expect(page.getByText('The recorder refuses the user name or the password')).toBeVisible();
      await field(page, /^Password/).fill('Network-2026');
      await press(page, 'Save and get the cameras');
      await expect(page.getByRole('button', { name: /^Back yard/ })).toBeVisible();
      await press(page, 'Back');
      await page.getByRole('tab', { name: 'Cameras' }).click();
    });
    await step(page, 'deletes the recorder', async () => {
      await press(page, 'More for Reception');
      await page.getByRole('menuitem', { name: 'Delete the recorder' }).click();
      await acknowledge(page, 'Delete Reception?');
      await expect(page.getByRole('heading', { name: 'Recorders' })).toBeVisible();
    });
    await step(page, 'adds it again where all cameras are, and finds it here', async () => {
      await page.getByRole('tab', { name: 'Network', exact: true }).click();
      await press(page, 'Cameras');
      await page.getByRole('tab', { name: 'On recorders' }).click();
      await press(page, 'Add a recorder');
      await field(page, /^Name/).fill('Reception');
      await field(page, /^Address in the network/).fill(`${recorder?.ip}`);
      await field(page, /^User name/).fill('admin');
      await field(page, /^Password/).fill('Network-2026');
      await page.getByRole('combobox', { name: 'Maker' }).click();
      await page.getByRole('radio', { name: 'Velwick' }).click();
      await press(page, 'OK');
      await press(page, 'Save and get the cameras');
      await expect(page.getByRole('button', { name: /^Back yard/ })).toBeVisible();
      await press(page, 'Back');
      await page.getByRole('tab', { name: 'Cameras' }).click();
      await expect(page.getByRole('heading', { name: 'Reception' })).toBeVisible();
    });
  });
});
