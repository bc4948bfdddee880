/*
 * Plans changes to an office network in the browser, applies them, and compares the page with the
 * state of the simulated devices. Trouble is staged by writing into the world directly: a fault on
 * a switch, a running entry in the log, or a list of networks altered behind the user's back. In
 * each case the plan must survive, and a later attempt must bring the wanted values to the
 * devices. The order of these writes and the presses of Apply decides what is tested.
 */
import { expect } from '@playwright/test';
import { answer, begin, field, isolatedWorld, openTool, phone, press, project, step, test } from './road';

test.describe('a network is set up for what it is for', () => {
  const sim = isolatedWorld({ speed: 5 });

  test('the cameras of an office get their own network; a device refuses, and takes it at the second try', async ({
    browser,
  }) => {
    const { devices, networks } = sim.world;
    const office = networks.find(({ lnid }) => lnid === 'maplestreet001');
    const access = devices.find(({ hostName }) => hostName === 'Office switch');
    // Stops with a clear message if a name in the world has changed, and lets the lines below use
    // both objects without checks for undefined.
    if (!office || !access) throw new Error('there is no such office');
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await press(page, /^Manage through the cloud/);
    await openTool(page, 'Earlier project page');
    await page.getByRole('tab', { name: /^Scene/ }).click();

    await step(page, 'gives the cameras a port of their own', async () => {
      await press(page, /^Set up now/);
      await press(page, 'Next');
      await press(page, /^Cameras/);
      await page.getByRole('switch', { name: 'Cameras' }).click();
      // Finds port 5 whether its name is just "5" or goes on after a comma, but not a port such as
      // 50.
      await page.getByRole('checkbox', { name: /^5(,|$)/ }).click();
      await press(page, 'Done');
      await expect(page.getByRole('button', { name: /^Cameras/ })).toContainText('192.168.70.1');
      // Index 4 is port 5. It is still in VLAN 1, because choices in the plan must not reach the
      // switch before Apply.
      expect(access.ports[4]?.vlan).toBe(1);
      await press(page, 'Next');
    });
    await step(page, 'sees which device refused which step', async () => {
      // The fault has to be in place before Apply. The port must then still be in VLAN 1, which
      // shows that the refused step changed nothing.
      access.documents.sceneFault = 'VLAN';
      await press(page, 'Apply');
      await expect(page.getByRole('button', { name: /^VLAN.*Refused/ })).toBeVisible({ timeout: 30000 });
      expect(access.ports[4]?.vlan).toBe(1);
    });
    await step(page, 'mends it and tries again', async () => {
      access.documents.sceneFault = undefined;
      await press(page, 'Try again');
      await expect(page.getByText('All devices work as planned')).toBeVisible({ timeout: 30000 });
      // Only the second attempt moves port 5 from VLAN 1 to 70. The plan was not entered again in
      // between.
      expect(access.ports[4]?.vlan).toBe(70);
      expect(office.documents.vlanNames).toMatchObject({ 70: 'Cameras' });
    });
  });

  test('the user can apply while the devices are busy, and keeps his work if it is refused', async ({ browser }) => {
    const office = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001');
    const gateway = sim.world.devices.find(({ hostName }) => hostName === 'Office gateway');
    // A function rather than a value, so that the list is read when the check runs and not before
    // the devices have changed.
    const passwords = () =>
      sim.world.lans
        .find(({ id }) => id === 'office')
        ?.documents.wireless.ssidList.map(({ password }: { password: string }) => password);
    if (!office || !gateway) throw new Error('there is no such office');
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await press(page, /^Manage through the cloud/);
    await press(page, /^Set up all networks at once/);
    // Has to start on the page that lists the networks, and ends two pages further on, where Apply
    // is. It does not press Apply itself.
    const wish = async (password: string) => {
      await press(page, /MapleStreet-Visitors/);
      await field(page, 'Password').fill(password);
      await press(page, 'Done');
      await press(page, 'Next');
      await press(page, 'Next');
    };
    await step(page, 'is told that a push message would take his work away while it is being sent', async () => {
      await wish('Spring-2027');
      let refuse = () => {};
      const isRefused = new Promise<void>((resolve) => {
        refuse = resolve;
      });
      await page.route(/proxy/, async (route) => {
        if (!route.request().postData()?.includes('sceneconf/quick')) return route.fallback();
        // Keeps the request open while the push message arrives. The refusal is released only
        // after the user has chosen to stay.
        await isRefused;
        await route.fulfill({ json: { code: 9, msg: 'The gateway is busy' } });
      });
      await press(page, 'Apply');
      await expect(page.getByText('Sending the settings…')).toBeVisible();
      const extras = { openMode: 'local', pageName: 'Project' };
      await phone(page, 'happen', { name: 'notification', data: { type: 'opened', extras } });
      await answer(page, 'Cancel');
      refuse();
      await expect(page.getByText('The gateway is busy')).toBeVisible();
      await page.unroute(/proxy/);
    });
    await step(page, 'changes his mind while the devices still take what a colleague has sent', async () => {
      // The log holds this very object, so setting its status further down also changes the entry
      // in the world.
      const running = { id: 1, devSn: gateway.serialNumber, status: 'RUNNING', createTime: sim.world.clock.now() };
      office.documents.sceneLog = [running];
      // Works straight after the refusal, without entering the password again, because the plan
      // was kept.
      await press(page, 'Apply');
      await expect(page.getByText(/^The devices are still taking the last change/)).toBeVisible();
      await press(page, 'Back');
      await press(page, 'Back');
      // Apply is not pressed again after this change. Once the running entry turns to SUCCESS the
      // waiting plan goes out by itself, and it must carry Summer-2027, not the Spring-2027 it
      // held when Apply was pressed.
      await wish('Summer-2027');
      running.status = 'SUCCESS';
      await expect(page.getByText('The network is ready')).toBeVisible({ timeout: 30000 });
      expect(passwords()).toContain('Summer-2027');
    });
  });
});

test.describe('a colleague works on the same network', () => {
  const sim = isolatedWorld({ speed: 5 });

  test('the user sees the password that a colleague has just set, and decides', { tag: '@slowPhone' }, async ({
    browser,
  }) => {
    const wireless = () => sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless;
    // Taken before the colleague's change, and by position: the first entry is the main network,
    // the second the one for visitors.
    const [main, visitors] = wireless().ssidList;
    const page = await browser.newPage({ baseURL: sim.url });
    const goToTheEnd = async () => {
      await press(page, 'Next');
      await press(page, 'Next');
    };
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await press(page, /^Manage through the cloud/);
    await press(page, /^Set up all networks at once/);

    await step(page, 'is told about the colleague’s change, and finds it in his plan', async () => {
      await press(page, /^MapleStreet-Visitors/);
      await field(page, 'Password').fill('Mine-2027');
      await press(page, 'Done');
      await goToTheEnd();
      // Replaces the list after the user has made his plan but before he applies it, so both have
      // changed the same password. The spreads make new objects and leave the two captured ones as
      // they were. Terrace is an addition that the user has not touched.
      wireless().ssidList = [
        main,
        { ...visitors, password: 'Theirs-2027' },
        { ...main, wlanId: '5', ssidName: 'Terrace' },
      ];
      await press(page, 'Apply');
      await expect(page.getByText(/^Somebody else has changed “MapleStreet-Visitors”/)).toBeVisible();
      await press(page, /^MapleStreet-Visitors/);
      // The plan now shows the colleague's value in place of Mine-2027, so the user has to type
      // his own again if he insists.
      await expect(field(page, 'Password')).toHaveValue('Theirs-2027');
    });
    await step(page, 'sets his own all the same, and reads what the devices have got', async () => {
      await field(page, 'Password').fill('Mine-2027');
      await press(page, 'Done');
      await goToTheEnd();
      await press(page, 'Apply');
      await expect(page.getByText('The network is ready')).toBeVisible({ timeout: 60000 });
      // The name may appear more than once on the page, and the last place is the one checked.
      // Terrace must survive although the user's plan began without it.
      await expect(page.getByText('Terrace', { exact: true }).last()).toBeVisible();
      expect(wireless().ssidList[1].password).toBe('Mine-2027');
    });
    await step(page, 'finds the project’s page up to date', async () => {
      await press(page, 'Open the project');
      await expect(page.getByRole('button', { name: /^Terrace/ })).toBeVisible();
      await page.waitForTimeout(2000);
    });
  });
});
