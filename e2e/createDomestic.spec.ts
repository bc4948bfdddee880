/*
 * Creates a hotel network in the "default" variant twice, once standing next to the devices and
 * once through a tunnel to a distant site. Both tests pass through the same helpers: `nameProject`
 * up to the Internet step, `seeResult` after Create, then `nameWifi`. On the way the helpers step
 * back and forth to check that drafts survive. Results are read from the screen and from the
 * simulated world, where `network` looks the project up by its name. The two tests differ at the
 * end: on site the phone moves to the new Wi-Fi, from afar it stays where it was.
 */
import { type Browser, expect, type Page } from '@playwright/test';
import { begin, field, isolatedWorld, newAccount, openTab, phone, press, step, test } from './road';

// Each test needs the same new devices.
const sim = isolatedWorld({ forEach: true });

const start = async (browser: Browser) => {
  const page = await browser.newPage({ baseURL: sim.url });
  await begin(page, 'default', await newAccount(page.request, 'default'));
  return page;
};

/**
 * Used for the project and for its Wi-Fi alike, and by both tests. In a world kept between them,
 * `network` would find the network of the earlier test.
 */
const name = 'Riverside inn';

const nameProject = async (page: Page) => {
  await press(page, 'Set up');
  await field(page, 'Project name').fill(name);
  await field(page, 'Password of the devices').fill('Harbour-2026');
  // Another look at the devices doesn't cost what was typed.
  await press(page, 'Back');
  await press(page, 'Set up');
  await expect(field(page, 'Project name')).toHaveValue(name);
  await expect(field(page, 'Password of the devices')).toHaveValue('Harbour-2026');
  // Pressed without a scene on purpose: the form must stay and ask for one. The second Next, after
  // the choice, goes through.
  await press(page, 'Next');
  await expect(page.getByText('Choose the scene.')).toBeVisible();
  await page.getByRole('button', { name: /^Scene/ }).click();
  await page.getByRole('dialog').getByText('Hotel', { exact: true }).click();
  await press(page, 'OK');
  await press(page, 'Next');
  // The names of the steps lead back and forth.
  await page.getByRole('tab', { name: 'Project' }).click();
  await expect(field(page, 'Project name')).toHaveValue(name);
  // Leaves the page on the Internet step, from where the callers press Create.
  await page.getByRole('tab', { name: 'Internet' }).click();
};

const seeResult = async (page: Page) => {
  // The message about points comes before the result and has to be dismissed first. Its wait of a
  // minute covers the rest of the creation.
  await expect(page.getByText(/points? once the project/)).toBeVisible({ timeout: 60000 });
  await press(page, 'Got it');
  await expect(page.getByRole('heading', { name: `${name} is set up` })).toBeVisible();
};

const nameWifi = async (page: Page) => {
  await press(page, 'Name the Wi-Fi');
  await field(page, 'Name').fill(name);
  await field(page, 'Password').fill('flat white 7');
  // Leaves the form before saving and opens it again, so the two checks below see the kept draft
  // and not a stored Wi-Fi.
  await press(page, 'Back');
  await press(page, 'Name the Wi-Fi');
  await expect(field(page, 'Name')).toHaveValue(name);
  await expect(field(page, 'Password')).toHaveValue('flat white 7');
  await press(page, 'Save');
};

/** Opens a push message during the creation, which ends meanwhile. */
const readMessage = async (page: Page) => {
  const extras = { openMode: 'local', pageName: 'UserBind' };
  // Pretends that the user has tapped a notification, which takes the page away from the running
  // creation.
  await phone(page, 'happen', { name: 'notification', data: { type: 'opened', extras } });
  await expect(page.getByRole('button', { name: 'Invitation to a company' })).toBeVisible();
  // The function itself is handed over, not its result, so that every poll looks into the world
  // afresh; it gives undefined until the network exists.
  await expect.poll(network, { timeout: 60000 }).toBeTruthy();
  // The network is in the world before the page has necessarily dealt with it. The pause keeps the
  // message open beyond that moment, so that Back returns to a creation that ended out of sight.
  await page.waitForTimeout(3000);
  await press(page, 'Back');
};

/**
 * Reads `sim.world` at every call instead of keeping a reference, and doesn't depend on what the
 * page shows.
 */
const network = () => sim.world.networks.find((otherNetwork) => otherNetwork.name === name);

test('default: an installer makes new devices a network, and sets it up for its place', async ({ browser }) => {
  test.setTimeout(240000);
  const page = await start(browser);
  await press(page, 'New project');
  await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
  await press(page, 'The devices are ready');
  await press(page, 'Add another');
  await page.getByRole('dialog', { name: 'Wi-Fi', exact: true }).getByRole('button', { name: '@Tolvar-m7F3A' }).click();
  await step(page, 'finds the devices', () =>
    expect(page.getByRole('heading', { name: /^\d devices? found$/ })).toBeVisible({ timeout: 60000 }),
  );
  await step(page, 'says what it will be', () => nameProject(page));
  await press(page, 'Create');
  // Has to follow Create at once, while the creation is still running.
  await step(page, 'reads a message meanwhile', () => readMessage(page));
  await step(page, 'has a network', () => seeResult(page));
  // The choice "Hotel" in the form ends up as HOTEL in the world. It is polled, since it may
  // arrive later than the network itself.
  await expect.poll(() => network()?.sceneType, { timeout: 30000 }).toBe('HOTEL');
  await step(page, 'looks at what the place needs', async () => {
    await page.getByRole('button', { name: /^Set up for the place/ }).click();
    await expect(page.getByRole('heading', { name: 'Devices of the project' })).toBeVisible();
    await expect(page.getByText(/^4 devices are online/)).toBeVisible({ timeout: 30000 });
  });
  await page.getByRole('button', { name: 'Back' }).click();
  await step(page, 'names its Wi-Fi', async () => {
    await nameWifi(page);
    await expect(page.getByText('Managed on site')).toBeVisible({ timeout: 120000 });
    expect(await phone(page, 'wifi')).toMatchObject({ ssid: name });
  });
});

test('default: an installer makes the devices of a site elsewhere a network', async ({ browser }) => {
  test.setTimeout(240000);
  const page = await start(browser);
  // Remembered before anything is done, for the comparison at the end.
  const { ssid } = await phone(page, 'wifi');
  const sn = `${sim.world.devices.find(({ lanId, parentSn }) => lanId === 'new' && !parentSn)?.serialNumber}`;
  // The port must agree with the address typed below. The gateway found above serves as both ends,
  // `sn` and `targetSn`.
  sim.world.tunnels.push({
    ...{ id: 1, sn, targetSn: sn, remoteHost: '', remotePort: 80, remoteService: 'HTTP', port: 20077 },
    ...{ since: 0, readyAt: 0, until: Number.MAX_SAFE_INTEGER, failCode: 0, closed: false },
  });
  await openTab(page, 'Me');
  // Without its first letter the pattern fits "Remote" as well as "remote".
  await page.getByRole('button', { name: /emote/ }).first().click();
  await page.getByRole('dialog').getByRole('textbox').fill('10.200.0.1:20077');
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  await press(page, 'The devices are ready');
  await press(page, 'Look for the devices');
  await expect(page.getByRole('heading', { name: '4 devices found' })).toBeVisible({ timeout: 60000 });
  await step(page, 'says what it will be', () => nameProject(page));
  // The page is on the Internet step here. The line to the devices runs through this very
  // connection, so the test changes nothing and goes straight to Create.
  await step(page, 'leaves the line alone that leads there', () =>
    expect(page.getByText(/^The devices are reached through this line/)).toBeVisible(),
  );
  await press(page, 'Create');
  await step(page, 'has a network', () => seeResult(page));
  await step(page, 'names its Wi-Fi, and stays on another', async () => {
    await nameWifi(page);
    await expect(page.getByText('Managed through the cloud').last()).toBeVisible({ timeout: 120000 });
    // The same Wi-Fi as at the start. In the test on site this check expects the new name instead.
    expect(await phone(page, 'wifi')).toMatchObject({ ssid });
  });
  // As the phone never joins the new Wi-Fi, the proof is taken from the settings stored for the
  // devices' network; its first entry must hold the typed name and password.
  const wireless = sim.world.lans.find(({ id }) => id === 'new')?.documents.wireless;
  expect(wireless.ssidList[0]).toMatchObject({ ssidName: name, password: 'flat white 7' });
});
