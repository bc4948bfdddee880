import { expect } from '@playwright/test';
import { answer, begin, field, isolatedWorld, phone, press, project, step, test } from './road';

test.describe('projects of wireless bridges', () => {
  const sim = isolatedWorld({ site: 'bridges' });

  test('default: a bridge begins a project by its code', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const pair = sim.world.devices.filter(({ mac }) => /4A:2[12]$/.test(mac));
    const [, far] = pair;
    await begin(page, 'default', '19900000001', 'Network-2026');
    await step(page, 'scans it, and is brought to its Wi-Fi', async () => {
      await press(page, 'New project');
      await press(page, /^Scan a code/);
      await phone(page, 'camera', { show: `PYK50;SN:${far?.serialNumber};MAC:${far?.mac.replaceAll(':', '')}` });
      await press(page, 'Choose the Wi-Fi');
      await expect(page.getByText('2 new bridges found')).toBeVisible();
    });
    await step(page, 'looks again while they have no power', async () => {
      for (const device of pair) device.status = 'OFF';
      await press(page, 'Look again');
      await expect(page.getByText(/^No bridge answers/)).toBeVisible();
      for (const device of pair) device.status = 'ON';
      await press(page, 'Choose the Wi-Fi');
      await expect(page.getByText('2 new bridges found')).toBeVisible();
    });
    await step(page, 'is asked before he undoes what another user has begun with them', async () => {
      for (const device of pair) Object.assign(device, { networkId: 'begun0001', networkName: 'North' });
      await press(page, 'Look again');
      await press(page, 'Take it back');
      await expect(page.getByText(/^Somebody else may have gone on with “North”/)).toBeVisible();
      await press(page, 'Cancel');
      expect(pair).toMatchObject(pair.map(() => ({ networkId: 'begun0001' })));
      await press(page, 'Take it back');
      await page.getByRole('button', { name: 'Take it back' }).last().click();
      await expect(page.getByText('2 new bridges found')).toBeVisible();
    });
    await step(page, 'is told what is missing', async () => {
      await press(page, 'Next');
      await press(page, 'Done');
      await expect(page.getByText('Enter a project name.')).toBeVisible();
    });
    await step(page, 'gives both a name and a password', async () => {
      await field(page, /^New password/).fill('Harbour-2026');
      const name = field(page, /^Name of the project/);
      // A space stays, so that a second word can follow.
      await name.fill('East ');
      await expect(name).toHaveValue('East ');
      await name.fill('East gate');
      await press(page, 'Done');
      await expect(page.getByRole('heading', { name: 'For all bridges' })).toBeVisible({ timeout: 60000 });
      expect(pair).toMatchObject(pair.map(() => ({ networkName: 'East gate', password: 'Harbour-2026' })));
    });
    await step(page, 'names the link', async () => {
      await press(page, /^Link 1/);
      await press(page, 'Rename the link');
      await page.getByRole('textbox').last().fill('Gate mast');
      await press(page, 'OK');
      await expect(page.getByRole('heading', { name: 'Gate mast' })).toBeVisible();
      await press(page, 'Back');
      await expect(page.getByRole('heading', { name: 'Gate mast' })).toBeVisible();
    });
    await step(page, 'finds it among the projects', async () => {
      await press(page, 'Back');
      await expect(project(page, 'East gate')).toBeVisible();
    });
    await step(page, 'undoes nothing that a colleague finishes meanwhile', async () => {
      const his = { networkId: 'begun0002', networkName: 'South' };
      for (const device of pair) Object.assign(device, his, { password: 'pelvo' });
      await press(page, 'New project');
      await press(page, /^Scan a code/);
      await phone(page, 'camera', { show: `PYK50;SN:${far?.serialNumber};MAC:${far?.mac.replaceAll(':', '')}` });
      await press(page, 'Take it back');
      for (const device of pair) {
        device.password = 'Colleague-1';
        device.sessions.clear();
      }
      await page.getByRole('button', { name: 'Take it back' }).last().click();
      await page.getByRole('textbox').last().fill('Colleague-1');
      await press(page, 'OK');
      await expect(page.getByText(/^Gone, or in another project by now/)).toBeVisible();
      expect(pair).toMatchObject(pair.map(() => his));
    });
  });

  test('the password of bridges is not asked for while they are out of reach', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const bridges = sim.world.devices.filter(({ networkId }) => networkId === 'quarrylink0001');
    for (const device of bridges) device.status = 'OFF';
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await step(page, 'learns on the Wi-Fi of a hotel that they have no power', async () => {
      await expect(project(page, 'Quarry camera link')).toContainText('No bridge online');
      await project(page, 'Quarry camera link').click();
      await expect(page.getByText('No bridge of this project is online.')).toBeVisible();
      await expect(page.getByRole('textbox')).toBeHidden();
    });
    await step(page, 'goes on through the cloud once they have it again', async () => {
      for (const device of bridges) device.status = 'ON';
      await press(page, 'Try again');
      await expect(page.getByRole('heading', { name: 'For all bridges' })).toBeVisible();
    });
    await step(page, 'goes on through the cloud once the phone has Internet again', async () => {
      await page.reload();
      await expect(project(page, 'Quarry camera link')).not.toContainText('No bridge online');
      await phone(page, 'wifi/leave');
      await phone(page, 'cellular', { on: false });
      await project(page, 'Quarry camera link').click();
      await expect(page.getByText(/^The phone has no Internet/)).toBeVisible();
      await phone(page, 'cellular', { on: true });
      await press(page, 'Try again');
      await expect(page.getByRole('heading', { name: 'For all bridges' })).toBeVisible();
    });
  });

  test('the user is not told to restart bridges that install firmware', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const { devices, networks } = sim.world;
    const bridges = devices.filter(({ networkId }) => networkId === 'quarrylink0001');
    const [near, far] = bridges;
    const now = Date.now();
    const job = {
      ...{ jobUniqueId: 'upgrade', beginDate: now, startInterval: new Date(now).toISOString(), createTime: now },
      ...{ starts: 0, ends: Number.POSITIVE_INFINITY, devices: bridges.map((device) => ({ device, wanted: 'new' })) },
    };
    const documents = networks.find(({ lnid }) => lnid === 'quarrylink0001')?.documents ?? {};
    documents.upgradeJobs = [job];
    const installing = page.getByText(/Firmware is being installed/);
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await step(page, 'is warned before he restarts one himself', async () => {
      await project(page, 'Quarry camera link').click();
      await press(page, /^Gatehouse/);
      await press(page, /^Gatehouse/);
      await press(page, 'Restart');
      await expect(installing).toBeVisible();
      await answer(page, 'Cancel');
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'reads why one is away', async () => {
      if (far) far.awayUntil = Number.POSITIVE_INFINITY;
      await page.reload();
      await project(page, 'Quarry camera link').click();
      await expect(installing).toBeVisible();
      await expect(page.getByText(/^Link lost/)).toBeHidden();
      await expect(page.getByRole('button', { name: /^Remove the bridge/ })).toBeHidden();
    });
    await step(page, 'opens the project while both are', async () => {
      if (near) near.awayUntil = Number.POSITIVE_INFINITY;
      await page.reload();
      await expect(project(page, 'Quarry camera link')).toContainText('No bridge online');
      await project(page, 'Quarry camera link').click();
      await expect(installing).toBeVisible();
      await expect(page.getByText(/restart the bridge/)).toBeHidden();
    });
    await step(page, 'finds them again when it is over', async () => {
      for (const device of bridges) device.awayUntil = 0;
      job.ends = 0;
      await press(page, 'Try again');
      await expect(page.getByRole('heading', { name: 'For all bridges' })).toBeVisible();
      await expect(installing).toBeHidden();
    });
    documents.upgradeJobs = [];
    await step(page, 'brings them firmware on site, and comes back too early', async () => {
      const quarry = sim.world.lans.find(({ id }) => id === 'quarry');
      if (quarry) quarry.internet = false;
      await phone(page, 'wifi/join', { ssid: '@Tolvar-b6E10' });
      await page.reload();
      await project(page, 'Quarry camera link').click();
      await page.getByRole('textbox').fill('Network-2026');
      await press(page, 'OK');
      await press(page, 'Firmware upgrade');
      await press(page, 'Upgrade');
      await page.getByRole('button', { name: 'Upgrade', exact: true }).last().click();
      await expect(page.getByText(/^The bridges install the firmware/)).toBeVisible();
      await press(page, 'Back');
      await press(page, 'Cancel');
      await project(page, 'Quarry camera link').click();
      await expect(installing).toBeVisible();
      await expect(page.getByText(/restart the bridge/)).toBeHidden();
      if (quarry) quarry.internet = true;
      for (const device of bridges) device.awayUntil = 0;
    });
  });

  test('through the cloud a new bridge is added, and a long link is tuned', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const broken = sim.world.devices.find(({ hostName }) => hostName === 'Crane');
    if (broken) broken.status = 'OFF';
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await step(page, 'sees a bridge that belongs to no project', async () => {
      await project(page, 'Quarry camera link').click();
      await expect(page.getByText('New: PYK50 6E37')).toBeVisible();
    });
    await step(page, 'adds it', async () => {
      await press(page, 'Add');
      await expect(page.getByText(/^PYK50 6E37 will belong/)).toBeVisible();
      await press(page, 'Add');
      await page.getByRole('textbox').fill('Network-2026');
      await press(page, 'OK');
      await expect(page.getByText(/^The bridges join/)).toBeVisible();
      await expect(page.getByText('New: PYK50 6E37').or(page.getByText(/^The bridges join/))).toBeHidden({
        timeout: 60000,
      });
      const bridge = sim.world.devices.find(({ mac }) => mac.endsWith('6E:37'));
      expect(bridge).toMatchObject({ networkId: 'quarrylink0001', password: 'Network-2026' });
    });
    await step(page, 'removes the bridge that it replaces', async () => {
      await expect(page.getByText(/^Link lost: Crane/)).toBeVisible();
      await press(page, /^Remove the bridge/);
      let goOn = () => {};
      const pause = new Promise<void>((resolve) => {
        goOn = resolve;
      });
      await page.route(/proxy/, async (route) => {
        if (route.request().postData()?.includes('device/list')) await pause;
        await route.continue();
      });
      await answer(page, 'Remove');
      // Even before the cloud has listed the bridges again.
      await expect(page.getByText(/^Link lost/)).toBeHidden();
      goOn();
      expect(broken).toMatchObject({ networkId: '0' });
      await press(page, 'Back');
    });
    const head = sim.world.devices.find(({ hostName }) => hostName === 'Harbour office');
    await step(page, 'opens a long link', async () => {
      await project(page, 'Harbour wall').click();
      await page.getByRole('textbox').fill('Network-2026');
      await press(page, 'OK');
      await expect(page.getByText('A link needs a look')).toBeVisible();
      await press(page, /^Harbour office/);
      await expect(page.getByText('How the bridges work')).toBeVisible();
    });
    await step(page, 'is told what another way of working does', async () => {
      await page.getByRole('radio', { name: /^Distance/ }).click();
      await expect(page.getByText(/^The bridges go over to “Distance”/)).toBeVisible();
      await press(page, 'Change');
      await expect(page.getByRole('radio', { name: /^Distance/ })).toBeChecked();
      expect(head?.documents.workModel).toBe('distance');
    });
    await step(page, 'looks for a better channel', async () => {
      await press(page, 'Find a better channel');
      await press(page, 'Look for it');
      await expect(page.getByText('157', { exact: true })).toBeVisible();
    });
  });
});
