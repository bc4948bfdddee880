import { expect, type Page } from '@playwright/test';
import { answer, isolatedWorld, open, press, signIn, step, test } from './road';

const sim = isolatedWorld({ speed: 1 });

const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

/** Sets the clocks of the phone and the router. */
const setTime = async (page: Page, days: number, time: string) => {
  const [hours, minutes] = time.split(':').map(Number);
  const date = new Date();
  date.setDate(date.getDate() + days);
  date.setHours(hours ?? 0, minutes, 0, 0);
  sim.world.clock.moveTo(date.getTime());
  await page.clock.setSystemTime(date);
};

const isCutOff = async (page: Page) => {
  const mac = sim.world.clients.find(({ name }) => name === "Leo's tablet")?.mac;
  return (await (await page.request.get(`${sim.url}/world/clients/${mac}`)).json()).isCutOff;
};

test('home: a child’s tablet goes off at eight and on again in the morning', { tag: '@slowPhone' }, async ({
  browser,
}) => {
  const page = await browser.newPage({ baseURL: sim.url });
  await setTime(page, 0, '18:30');
  const openGuard = async () => {
    await tab(page, 'Family');
    await press(page, /^Children's limits/);
  };
  await step(page, 'The parents sign in', async () => {
    await open(page, 'homeIntl');
    await press(page, 'Sign in');
    await signIn(page, 'owner@example.com', 'Network-2026');
    await expect(page.getByText("Leo's tablet")).toBeVisible();
  });
  await step(page, 'They choose the tablet', async () => {
    await openGuard();
    await press(page, 'Choose a device');
    await press(page, /^Leo's tablet 5G since .* Strong/);
    await expect(page.getByRole('heading', { name: "Leo's tablet" })).toBeVisible();
  });
  await step(page, 'They set a bedtime', async () => {
    await press(page, /^Set a bedtime/);
    await press(page, 'Save');
    await expect(page.getByText('20:00 – next day 07:00')).toBeVisible();
    await expect(page.getByText('Every day')).toBeVisible();
    expect(await isCutOff(page)).toBe(false);
  });
  await step(page, 'At eight it is off', async () => {
    await setTime(page, 0, '20:01');
    expect(await isCutOff(page)).toBe(true);
    await press(page, 'Back');
    await openGuard();
    await expect(page.getByText('No Internet now').last()).toBeVisible();
    await expect(page.getByRole('button', { name: 'Internet off' })).toBeHidden();
  });
  await step(page, 'In the morning it is on again', async () => {
    await setTime(page, 1, '07:01');
    expect(await isCutOff(page)).toBe(false);
    await press(page, 'Back');
    await openGuard();
    await press(page, 'Internet off');
    await page.getByRole('menuitem', { name: 'For 30 minutes' }).click();
    await expect(page.getByRole('button', { name: 'Internet back on' })).toBeVisible();
    expect(await isCutOff(page)).toBe(true);
  });
  await step(page, 'They remove the limits, read so, and are back on the tab', async () => {
    await press(page, "More for Leo's tablet");
    await page.getByRole('menuitem', { name: 'Remove limits' }).click();
    await answer(page, 'Remove limits');
    await expect(page.getByText('Limits removed')).toBeVisible();
    await expect(page.getByRole('heading', { name: "Children's limits" })).toBeHidden();
    expect(await isCutOff(page)).toBe(false);
  });
  await page.close();
});
