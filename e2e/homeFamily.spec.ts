import { expect, type Page } from '@playwright/test';
import { acknowledge, answer, isolatedWorld, open, press, signIn, step, test } from './road';

test.describe('a family and its Wi-Fi', () => {
  const sim = isolatedWorld();
  const tile = (page: Page, text: RegExp) => expect(page.getByRole('button', { name: text })).toBeVisible();
  const pickTime = async (page: Page, name: string, time: string) => {
    await press(page, new RegExp(`^${name}`));
    await page.getByLabel(name, { exact: true }).last().fill(time);
    await press(page, 'OK');
  };
  /** Applies the hours. At night or on a Sunday the Wi-Fi would go off at once, so the application asks first. */
  const applyHours = async (page: Page) => {
    await press(page, 'Use these hours');
    const isOffNow = page.getByRole('alertdialog').getByRole('button', { name: 'Use these hours' });
    const isUsed = page
      .getByRole('button', { name: 'Use these hours', disabled: true })
      .or(page.getByText(/^Mon – Sat:/));
    await expect(isOffNow.or(isUsed).first()).toBeVisible();
    if (await isOffNow.isVisible()) await isOffNow.click();
  };
  const ssids = () => sim.world.lans.find(({ id }) => id === 'home')?.documents.wireless.ssidList ?? [];
  const ssid = (name: string) => ssids().find(({ ssidName }: { ssidName: string }) => ssidName === name);

  test('guests leave, games go first and the Wi-Fi has its hours', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await open(page, 'homeIntl');
    await step(page, 'signs in', async () => {
      await page.getByRole('tab', { name: 'Family' }).click();
      await press(page, 'Sign in');
      await signIn(page, 'owner@example.com', 'Network-2026');
      await page.getByRole('tab', { name: 'Family' }).click();
      await tile(page, /^Smart home Wi-Fi 3 devices/);
    });

    await step(page, 'the visit is over', async () => {
      await page.getByRole('switch', { name: 'Guest Wi-Fi' }).click();
      await answer(page, 'Switch off');
      await tile(page, /^Guest Wi-Fi A Wi-Fi just for visitors Off/);
    });
    expect(ssid('BirchRoad7-Guests')).toMatchObject({ enable: 'false', password: 'welcome-2026' });

    await step(page, 'the next guests get another password', async () => {
      await press(page, /^Guest Wi-Fi/);
      await page.getByRole('textbox', { name: 'Wi-Fi password' }).fill('hello-again');
      await press(page, 'Save');
      await answer(page, 'OK');
      await expect(page.getByRole('switch', { name: 'Guest Wi-Fi' })).toBeChecked();
    });
    expect(ssid('BirchRoad7-Guests')).toMatchObject({ enable: 'true', password: 'hello-again' });

    await step(page, 'visitors are shown their own Wi-Fi first', async () => {
      await page.getByRole('tab', { name: 'Home', exact: true }).click();
      await press(page, 'Sofia Berg');
      await press(page, 'Share this home');
      await press(page, /^Share Wi-Fi/);
      await expect(page.getByRole('tab', { selected: true, name: 'BirchRoad7-Guests' })).toBeVisible();
      for (const _ of ['code', 'sharing']) await press(page, 'Back');
      await press(page, 'Close');
      await page.getByRole('tab', { name: 'Family' }).click();
    });

    await step(page, 'games go first', async () => {
      await press(page, /^Game boost/);
      await page.getByRole('switch', { name: 'BirchRoad7', exact: true }).click();
      await expect(page.getByRole('switch', { name: 'BirchRoad7', exact: true })).toBeChecked();
      await press(page, 'Back');
      await expect(page.getByRole('switch', { name: 'Game boost' })).toBeChecked();
    });

    await step(page, 'one device stays outside for a while, and no other is marked too late', async () => {
      await press(page, /^Kept off my Wi-Fi/);
      await press(page, 'Keep a device off');
      await page.getByRole('checkbox', { name: /^Heating/ }).click();
      await press(page, 'Keep off 1 device');
      await expect(page.getByRole('checkbox', { name: /^Hall light/ })).toBeDisabled();
      await press(page, /^Let Heating/);
      await expect(page.getByText('Everybody with the password may join')).toBeVisible();
      await press(page, 'Back');
    });

    await step(page, 'the Wi-Fi gets its hours', async () => {
      await press(page, /^Wi-Fi hours/);
      await press(page, /^When the Wi-Fi is on Always on/);
      await press(page, 'Choose hours');
      await pickTime(page, 'Start', '06:00');
      await pickTime(page, 'End', '22:00');
      const others = page.getByRole('checkbox', { checked: false });
      for (let left = 6; left; left--) await others.first().click();
      await press(page, 'Save');
      await expect(page.getByRole('button', { name: /06:00 – 22:00$/ })).toHaveCount(7);
    });
    await step(page, 'looks back too early: they are still on their way, and are refused', async () => {
      let refuse = () => {};
      const isRefused = new Promise<void>((resolve) => {
        refuse = resolve;
      });
      await page.route(/ssid\/config\/full/, async (route) => {
        await isRefused;
        await route.fulfill({ json: { code: 1, msg: 'busy' } });
      });
      await applyHours(page);
      await press(page, 'Back');
      await answer(page, 'Cancel');
      refuse();
      await acknowledge(page, 'busy');
      await page.unroute(/ssid\/config\/full/);
    });
    await step(page, 'on Sundays it is off', async () => {
      await press(page, /^Sun 06:00/);
      await press(page, 'Delete');
      await expect(page.getByText('No Wi-Fi all day: Sun')).toBeVisible();
      await applyHours(page);
      await expect(page.getByText('Mon – Sat: 06:00 – 22:00')).toBeVisible();
    });
    const { mon, sun } = ssid('Studio').tmngt.ssidTmngInfo;
    expect([mon, sun]).toEqual([[['06:00', '22:00']], undefined]);

    await step(page, 'in the holidays it is on all day', async () => {
      await press(page, 'Back');
      await page.getByRole('switch', { name: 'Wi-Fi hours' }).click();
      await answer(page, 'Switch off');
      await tile(page, /^Wi-Fi hours Off or quiet at night Off/);
    });
    expect(ssid('Studio').tmngt.tmmode).toBe('all');

    await step(page, 'a change waits for the routers, which have no power', async () => {
      for (const device of sim.world.devices) if (device.lanId === 'home') device.status = 'OFF';
      await page.reload();
      await expect(page.getByText('Your home is offline')).toBeVisible();
      await page.getByRole('tab', { name: 'Family' }).click();
      await press(page, /^Guest Wi-Fi/);
      await page.getByRole('textbox', { name: 'Wi-Fi password' }).fill('holidays-over');
      await press(page, 'Save');
      await acknowledge(page, 'It takes them over once it is back.');
    });
  });
});
