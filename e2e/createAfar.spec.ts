/*
 * Begins new projects in the simplified flow of the "default" variant, on site and from a
 * distance, and calls a helper by video. The three tests share one world that isn't renewed
 * between them. The first two need the same new devices, so both stop at the project form and
 * create nothing. The distant site is reached through a tunnel that the test itself puts into the
 * world, and the page is then given its address.
 */
import { type Browser, expect } from '@playwright/test';
import { begin, field, isolatedWorld, newAccount, openTab, press, step, test } from './road';

const sim = isolatedWorld();

/** Signs in on a phone that is not on site. */
const start = async (browser: Browser) => {
  // The page's own `request` uses the page's base URL, so the account is registered in the
  // isolated world where the sign-in looks for it.
  const page = await browser.newPage({ baseURL: sim.url });
  await begin(page, 'default', await newAccount(page.request, 'default'));
  return page;
};

test('default: an installer finds new devices on site', async ({ browser }) => {
  test.setTimeout(120000);
  const page = await start(browser);
  await press(page, 'New project');
  await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
  await step(page, 'says what it will be', () => press(page, 'The devices are ready'));
  await step(page, 'is on the Wi-Fi of a network that is there, and leaves it', async () => {
    // The phone is on the Wi-Fi of an existing network at first, so the search doesn't start until
    // another one is chosen.
    await expect(page.getByRole('heading', { name: /^The phone is on/ })).toBeVisible();
    await press(page, 'Add another');
    await page
      .getByRole('dialog', { name: 'Wi-Fi', exact: true })
      .getByRole('button', { name: '@Tolvar-m7F3A' })
      .click();
  });
  await step(page, 'finds the gateway and what hangs on it', () =>
    expect(page.getByRole('heading', { name: '4 devices found' })).toBeVisible({ timeout: 60000 }),
  );
  // Stops before anything is created: the next test looks for these devices in the world while
  // they still count as new.
  await step(page, 'goes on to the project', async () => {
    await press(page, 'Set up');
    await expect(field(page, 'Project name')).toBeVisible();
  });
  await page.close();
});

test('default: an installer finds the new devices of a site elsewhere', async ({ browser }) => {
  test.setTimeout(120000);
  const page = await start(browser);
  // The device without a parent is the one on which the others hang, and so the far end of the
  // tunnel.
  const gateway = sim.world.devices.find(({ lanId, parentSn }) => lanId === 'new' && !parentSn);
  const sn = `${gateway?.serialNumber}`;
  // Stands ready from the start and doesn't run out during the test. Its port, 20077, has to be
  // the one typed further down, or the address would lead nowhere.
  sim.world.tunnels.push({
    ...{ id: 1, sn, targetSn: sn, remoteHost: '', remotePort: 80, remoteService: 'HTTP', port: 20077 },
    ...{ since: 0, readyAt: 0, until: Number.MAX_SAFE_INTEGER, failCode: 0, closed: false },
  });
  await openTab(page, 'Me');
  await step(page, 'mistypes the address', async () => {
    await press(page, 'Set up a remote network');
    // Has a path and no port, and is refused with an alert. The way on is the same host with a
    // port and without the path.
    await page.getByRole('dialog').getByRole('textbox').fill('10.200.0.1/admin');
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
    await expect(page.getByRole('alert')).toBeVisible();
  });
  await step(page, 'types it as it is', async () => {
    await field(page, 'Address of the remote main device').fill('10.200.0.1:20077');
    await press(page, 'The devices are ready');
  });
  // No Wi-Fi is chosen in this test; the heading confirms that the phone can stay on the one it
  // has.
  await step(page, 'reads what has to be ready there', () =>
    expect(page.getByRole('heading', { name: 'The phone stays where it is' })).toBeVisible(),
  );
  await press(page, 'Look for the devices');
  await step(page, 'finds them', () =>
    expect(page.getByRole('heading', { name: '4 devices found' })).toBeVisible({ timeout: 60000 }),
  );
  await step(page, 'goes on to the project', async () => {
    await press(page, 'Set up');
    await expect(field(page, 'Project name')).toBeVisible();
  });
  await page.close();
});

test('default: an installer calls for help by video, and the helper comes', async ({ browser }) => {
  const page = await start(browser);
  await openTab(page, 'Me');
  await page.getByRole('button', { name: 'Video support' }).click();
  await step(page, 'invites a helper', async () => {
    await field(page, 'Serial number of the device').fill('QKKIV00001018');
    await press(page, 'Invite somebody');
    await page.getByRole('button', { name: 'WeChat' }).click();
    await page.getByRole('button', { name: 'Send' }).click();
  });
  await step(page, 'opens the room, and leaves it again', async () => {
    await press(page, 'Start the video');
    await expect(page.getByText(/^Room /)).toBeVisible();
    // Leaves the room by its visible text, not by the role of a button as elsewhere.
    await page.getByText('Back', { exact: true }).click();
  });
  await step(page, 'talks to the helper', async () => {
    // The other side arrives some time after the invitation, hence the 30 seconds. The room is
    // then opened a second time, which shows that leaving it before did not end the call for help.
    await expect(page.getByRole('heading', { name: 'The other side is there' })).toBeVisible({ timeout: 30000 });
    await press(page, 'Start the video');
    await expect(page.getByText(/^Room /)).toBeVisible();
  });
  await page.close();
});
