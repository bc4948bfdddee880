import { expect, type Page, test } from '@playwright/test';
import { devicesAt } from '../simulator/air';
import { addClients, addDevice, addLan } from '../simulator/site/make';
import { field, newAccount, open, ownTown, phone, signInAtHome, step } from './road';

const town = ownTown({ speed: 10 });

const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .last()
    .click();
const answer = (page: Page, name: string) =>
  page.getByRole('alertdialog').getByRole('button', { name, exact: true }).click();
const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

/** The children's devices join the new Wi-Fi. */
const joinClients = () => {
  const { world } = town;
  const lan = world.lans.find(({ id }) => id === 'new-router');
  if (lan) addClients(world, lan, 3, devicesAt(world, lan.id));
  Object.assign(world.clients.at(-1) ?? {}, { name: "Leo's tablet", kind: 'tablet', online: true });
};

test('homeDefault: a family’s first day with its new routers', async ({ browser }) => {
  test.setTimeout(240000);
  const [mother, father] = await Promise.all(
    [1, 2].map(async () => (await browser.newContext({ baseURL: town.url })).newPage()),
  );
  if (!mother || !father) return;
  for (const page of [mother, father]) page.setDefaultTimeout(25000);
  const [hers, his] = [
    await newAccount(mother.request, 'homeDefault'),
    await newAccount(father.request, 'homeDefault'),
  ];
  const invite = async () => {
    await press(mother, hers);
    await press(mother, 'Share this home');
    await mother.getByRole('radio', { name: /^Family/ }).click();
    await press(mother, 'Copy');
    await expect(mother.getByText('Copied.')).toBeVisible();
    const { text } = await phone(mother, 'clipboard');
    await press(mother, 'Back');
    await press(mother, 'Close');
    return text;
  };

  await step(mother, 'she sets up the router', async () => {
    await open(mother, 'homeDefault');
    await press(mother, 'Add a router');
    await signInAtHome(mother, 'homeDefault', hers);
    await press(mother, 'Add a router');
    await press(mother, 'ZO-K1');
    await press(mother, 'Next');
    await press(mother, 'Choose the Wi-Fi');
    await press(mother, /^@Tolvar-m2B90/);
    await field(mother, 'Wi-Fi name').fill('Linden');
    await field(mother, 'Wi-Fi password').fill('flat white 7');
    await press(mother, 'Next');
    await expect(mother.getByText('“Linden” is ready')).toBeVisible({ timeout: 60000 });
  });
  await step(mother, 'and the one for upstairs', async () => {
    const upstairs = addLan(town.world, { id: 'upstairs', ssids: [{ name: '@Tolvar-m3C11' }] });
    addDevice(town.world, upstairs, { productType: 'WIM', productClass: 'ZO-K1' });
    await press(mother, /^Add another router/);
    await press(mother, 'Next');
    await press(mother, 'Add');
    await expect(mother.getByText('“ZO-K1” belongs to your home')).toBeVisible({ timeout: 60000 });
    joinClients();
    await press(mother, 'Done');
    await expect(mother.getByText('All is well')).toBeVisible();
  });
  await step(mother, 'her son’s tablet gets a bedtime', async () => {
    await press(mother, "Set limits, Leo's tablet");
    await answer(mother, 'Set limits');
    await press(mother, /^Set a bedtime/);
    await press(mother, 'Save');
    await expect(mother.getByText('20:00 – next day 07:00')).toBeVisible();
    await press(mother, 'Back');
  });
  await step(mother, 'visitors get a Wi-Fi of their own', async () => {
    await openTab(mother, 'Family');
    await press(mother, /^Guest Wi-Fi/);
    await field(mother, /^Wi-Fi name/)
      .first()
      .fill('Linden guests');
    await field(mother, 'Wi-Fi password').fill('welcome-in');
    await press(mother, 'Save');
    await answer(mother, 'OK');
    await expect(mother.getByRole('switch', { name: 'Guest Wi-Fi' })).toBeChecked();
  });
  await step(mother, 'the film stutters', async () => {
    await openTab(mother, 'Services');
    await press(mother, 'Check my network');
    await answer(mother, 'OK');
    await expect(mother.frameLocator('iframe').getByText('The Internet line is fine')).toBeVisible();
    await press(mother, 'Back');
  });
  await step(mother, 'a message leads to the speed test', async () => {
    const extras = { openMode: 'local', pageName: 'SpeedTestIndex' };
    await phone(mother, 'happen', { name: 'notification', data: { type: 'opened', extras } });
    await expect(mother.getByRole('heading', { name: 'Speed test' })).toBeVisible();
    await press(mother, 'Back');
    await openTab(mother, 'Home');
  });
  await step(father, 'her husband looks after it too', async () => {
    await open(father, 'homeDefault');
    await press(father, 'Add a router');
    await signInAtHome(father, 'homeDefault', his);
    await expect(father.getByRole('button', { name: his })).toBeVisible();
    await phone(father, 'clipboard', { text: await invite() });
    await father.reload();
    await father.getByRole('alertdialog').getByRole('button').last().click();
    await expect(father.getByText('All is well')).toBeVisible();
  });
});
