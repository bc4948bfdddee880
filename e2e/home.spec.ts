import { expect } from '@playwright/test';
import { acknowledge, answer, field, isolatedWorld, open, phone, press, signIn, step, test } from './road';

test.describe('a home owner', () => {
  const sim = isolatedWorld();
  const setPower = (name: string, status: 'ON' | 'OFF') => {
    const device = sim.world.devices.find(({ hostName }) => hostName === name);
    if (device) device.status = status;
  };

  test('sees at a glance how his homes are, who is there and what to do', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const state = (text: string) => expect(page.getByRole('status').filter({ hasText: text })).toBeVisible();
    // His installer has handed him a hotel, too.
    const hotel = sim.world.networks.find(({ name }) => name === 'Harbor View Hotel');
    const owner = sim.world.accounts.find(({ account }) => account === 'owner@example.com');
    if (hotel && owner) hotel.tenantId = owner.defaultTenantId;

    await step(page, 'without a login there is one thing to do', async () => {
      await open(page, 'homeIntl');
      await press(page, 'Add a router');
      await signIn(page, 'owner@example.com', 'Network-2026');
    });
    await step(page, 'his home is well, and everybody in it is listed', async () => {
      await state('Everything is online');
      await expect(page.getByRole('tab', { name: /^Here now \(1\d\)/ })).toBeVisible();
      await page.getByRole('tab', { name: 'Smart home (3)' }).click();
      await expect(page.getByRole('button', { name: /^Hall light/ })).toBeVisible();
      await expect(page.getByRole('button', { name: /^Mia's phone/ })).toBeHidden();
    });
    await step(
      page,
      'another home that is still on its way takes the place of this one in the other tabs too',
      async () => {
        const openTab = (name: string) => page.getByRole('tab', { name, exact: true }).click();
        const wifi = (name: string) => expect(page.getByText(name, { exact: true }));
        await openTab('Network');
        await wifi('BirchRoad7').toBeVisible();
        await openTab('Home');
        let goOn = () => {};
        const held = new Promise<void>((resolve) => {
          goOn = resolve;
        });
        await page.route('**/cloud/**', (route) => held.then(() => route.continue()));
        await press(page, /^Birch Road 7, choose/);
        await press(page, /^Garden Street 3/);
        await openTab('Network');
        await wifi('BirchRoad7').toBeHidden();
        goOn();
        await wifi('GardenStreet3').toBeVisible();
        await page.unroute('**/cloud/**');
        await openTab('Home');
        await press(page, /^Garden Street 3, choose/);
        await press(page, /^Birch Road 7/);
      },
    );
    await step(page, 'a client has a page of its own', async () => {
      await press(page, /^Hall light/);
      await expect(page.getByRole('heading', { name: 'Hall light' })).toBeVisible();
      await press(page, 'Back');
    });
    await step(page, 'a router without power is named, and the way to it', async () => {
      setPower('Study', 'OFF');
      await page.reload();
      await state('Partly offline');
      await press(page, 'See');
      await expect(page.getByRole('heading', { name: 'Study' })).toBeVisible();
      setPower('Study', 'ON');
      await press(page, 'Back');
      await state('Everything is online');
    });
    await step(page, 'his parents’ home he may only look at', async () => {
      await press(page, 'Birch Road 7, choose another home');
      await expect(page.getByText('“Harbor View Hotel” has no home router')).toBeVisible();
      await press(page, /^Mill Lane 12/);
      await acknowledge(page, 'change nothing');
      await press(page, 'Add');
      await press(page, "Extend this home's Wi-Fi");
      await acknowledge(page, 'change nothing');
    });
    await step(page, 'the cabin gets another name, and still waits for a router', async () => {
      await press(page, 'Mill Lane 12, choose another home');
      await press(page, 'Change “Lake cabin”');
      await field(page, 'What is this home called?').fill('Boat house');
      await press(page, 'Save');
      await press(page, 'Mill Lane 12, choose another home');
      await press(page, /^Boat house/);
      await expect(page.getByRole('button', { name: 'Add a router' })).toBeVisible();
      // The phone stores the choice a moment after it has shown the home.
      await page.waitForTimeout(1000);
      await page.reload();
      await expect(page.getByRole('heading', { name: 'Boat house' })).toBeVisible();
    });
    await step(page, 'the new router that the phone finds is for the cabin', async () => {
      await phone(page, 'wifi/join', { ssid: '@Tolvar-m2B90' });
      await page.reload();
      await answer(page, 'Set it up');
      await press(page, 'ZO-K1');
      await press(page, 'Next');
      await press(page, 'Next');
      await field(page, 'Wi-Fi name').fill('Pier');
      await field(page, 'Wi-Fi password').fill('flat white 7');
      await press(page, 'Next');
      await press(page, 'Done');
      await expect(page.getByRole('button', { name: 'Boat house, choose another home' })).toBeVisible();
      await state('Everything is online');
    });
  });
});
