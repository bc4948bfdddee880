import { expect } from '@playwright/test';
import { takeShifts } from './layoutShift';
import { answer, begin, field, isolatedWorld, openTool, phone, press, project, restart, step, test } from './road';

const PASSWORD = 'Network-2026';

test.describe("a network's page", () => {
  const sim = isolatedWorld();

  test('on site it leads the phone to the right Wi-Fi', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await step(page, 'opens the hotel from somewhere else', async () => {
      await phone(page, 'wifi/leave');
      await project(page, 'Harbor View Hotel').click();
      await page.getByRole('button', { name: 'Manage on site' }).click();
      await expect(page.getByRole('heading', { name: 'Join the Wi-Fi “HarborView-Staff”' })).toBeVisible();
    });
    await step(page, "gives nobody else's device the password unasked", async () => {
      await page.getByRole('button', { name: 'Choose the Wi-Fi' }).click();
      await press(page, /^MapleStreet/);
      await expect(page.getByText(/^Is “MapleStreet/)).toBeVisible();
      await answer(page, 'Cancel');
    });
    await step(page, 'joins its Wi-Fi', async () => {
      await page.getByRole('button', { name: 'Choose the Wi-Fi' }).click();
      await press(page, /^HarborView-Staff/);
    });
    await step(page, 'gives the password of the devices', async () => {
      await field(page, /password/i).fill(PASSWORD);
      await page.getByRole('button', { name: 'OK', exact: true }).click();
      await expect(page.getByRole('button', { name: /^Devices online 27\/29/ })).toBeVisible();
      const existingClients = sim.world.clients.filter(({ lanId, online }) => lanId === 'hotel' && online);
      await expect(page.getByRole('button', { name: `Clients now ${existingClients.length}` })).toBeVisible();
    });
    await step(page, 'goes out of reach, and is told', async () => {
      await phone(page, 'wifi/leave');
      await page.getByRole('button', { name: 'Load again' }).click();
      await expect(page.getByRole('button', { name: 'Choose the Wi-Fi' })).toBeVisible({ timeout: 30000 });
    });
  });

  test('the page reads the scene from the cloud only once for all its parts', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const questions: string[] = [];
    page.on('request', (request) => {
      const scene = /smartscene\/network\/\d+\/scene\?/.exec(request.postData() ?? '');
      if (scene) questions.push(scene[0]);
    });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    const wifi = page.getByRole('button', { name: /^HarborView-Staff/ });
    await expect(wifi).toBeVisible();
    await page.waitForLoadState('networkidle');
    expect(questions).toHaveLength(1);
    await step(page, 'comes back from the clients: the plan may have changed', async () => {
      await page.getByRole('button', { name: /^Clients now/ }).click();
      // If he returned before the clients are there, the page would still be new.
      await expect(page.getByRole('searchbox', { name: /^Search clients \(\d+\)$/ })).toBeVisible();
      await page.getByRole('button', { name: 'Back' }).last().click();
      await expect(wifi).toBeVisible();
      await expect.poll(() => questions.length).toBe(2);
    });
  });

  test('one press repeats all reads that have failed', { tag: '@slowPhone' }, async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    let isCut = true;
    await page.route(/\/proxy\//, async (call) => {
      const isAsked = !!call.request().postData()?.includes('group_id=');
      // Decide after a second, because the requests of the press begin before `isCut` is false.
      if (isAsked && isCut) await new Promise((resolve) => setTimeout(resolve, 1000));
      await (isAsked && isCut ? call.abort() : call.continue());
    });
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await expect(page.getByText('The clients could not be read')).toBeVisible();
    await page.getByRole('button', { name: 'Try again' }).first().click();
    isCut = false;
    await expect(page.getByRole('button', { name: /^Devices online 27\/29/ })).toBeVisible();
    await expect(page.getByRole('button', { name: /^Clients now \d/ })).toBeVisible();
    // The map takes more room than the message that it could not be read.
    takeShifts();
  });

  test('an installer finds what is offline and why, restarts the network and sees it come back', async ({
    browser,
  }) => {
    let page = await (await browser.newContext({ baseURL: sim.url })).newPage();
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    const open = async () => {
      await project(page, 'Harbor View Hotel').click();
      await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    };
    const restarting = () => sim.world.devices.filter(({ awayUntil }) => awayUntil > sim.world.clock.now());
    await open();
    await step(page, 'learns which access points are off, and why', async () => {
      await expect(page.getByRole('button', { name: /^Devices online 27\/29/ })).toBeVisible();
      await page.getByRole('button', { name: 'Find out why' }).click();
      await expect(page.getByText('Floor 2 room 205', { exact: true })).toBeVisible();
      await page.getByRole('button', { name: 'Back' }).last().click();
    });
    await step(page, 'restarts the network', async () => {
      await openTool(page, 'Restart');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Restart', exact: true }).click();
      await page.getByRole('button', { name: 'Got it' }).click();
      // Keep them restarting until the test ends.
      for (const device of restarting()) device.awayUntil = Number.POSITIVE_INFINITY;
      await open();
      await expect(page.getByText(/^The devices are restarting/)).toBeVisible();
      await expect(page.getByRole('button', { name: /^Devices online 8\/29/ })).toBeVisible();
    });
    await step(page, 'the application ends meanwhile', async () => {
      page = await restart(page);
      await open();
      await expect(page.getByText(/^The devices are restarting/)).toBeVisible();
    });
    await step(page, 'sees it come back', async () => {
      for (const device of restarting()) device.awayUntil = 0;
      await expect(page.getByRole('button', { name: /^Devices online 27\/29/ })).toBeVisible();
      // Within the first minute, devices may only seem to be there still.
      await expect(page.getByText(/^The devices are restarting/)).toBeHidden({ timeout: 60000 });
    });
  });

  test('through the cloud a lost connection is shown, and no number turns into 0', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const existingClients = sim.world.clients.filter(({ lanId, online }) => lanId === 'hotel' && online);
    const clients = page.getByRole('button', { name: `Clients now ${existingClients.length}` });
    await begin(page, 'default', '19900000001', PASSWORD);
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await expect(clients).toBeVisible();
    await step(page, 'loses the connection', async () => {
      await page.context().setOffline(true);
      await page.getByRole('button', { name: 'Load again' }).click();
      await expect(page.getByRole('button', { name: /^Clients now –/ })).toBeVisible();
      await expect(page.getByRole('button', { name: /^Devices online – Last known: 27\/29/ })).toBeVisible();
    });
    await step(page, 'has it back', async () => {
      await page.context().setOffline(false);
      await page.getByRole('button', { name: 'Load again' }).click();
      await expect(clients).toBeVisible();
    });
  });
});
