import { type Browser, expect, type Page } from '@playwright/test';
import { devicesAt } from '../simulator/air';
import { addClients, addDevice, addLan } from '../simulator/site/make';
import {
  answer,
  begin,
  field,
  isolatedWorld,
  newAccount,
  open,
  phone,
  press,
  project,
  signInAtHome,
  step,
  test,
} from './road';

const sim = isolatedWorld({ speed: 10 });

const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

const phones = (browser: Browser, count: number) =>
  Promise.all(
    Array.from({ length: count }, async () => {
      const page = await (await browser.newContext({ baseURL: sim.url })).newPage();
      page.setDefaultTimeout(25000);
      return page;
    }),
  );

/** Returns an invitation to look after the home, as "Family" or "Installer". */
const invite = async (page: Page, owner: string, whom: RegExp): Promise<string> => {
  await press(page, owner);
  await press(page, 'Share this home');
  await page.getByRole('radio', { name: whom }).click();
  await press(page, 'Copy invitation');
  await expect(page.getByText('Copied.')).toBeVisible();
  const { text } = await phone(page, 'clipboard');
  await press(page, 'Back');
  await press(page, 'Close');
  return text;
};

/** The children's devices join the new Wi-Fi. */
const joinClients = () => {
  const { world } = sim;
  const lan = world.lans.find(({ id }) => id === 'new-router');
  if (lan) addClients(world, lan, 3, devicesAt(world, lan.id));
  Object.assign(world.clients.at(-1) ?? {}, { name: "Leo's tablet", kind: 'tablet', online: true });
};

test('homeDefault: a family’s first day with its new routers', async ({ browser }) => {
  test.slow();
  const [mother, father] = await phones(browser, 2);
  if (!mother || !father) return;
  const [hers, his] = [
    await newAccount(mother.request, 'homeDefault'),
    await newAccount(father.request, 'homeDefault'),
  ];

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
    const upstairs = addLan(sim.world, { id: 'upstairs', ssids: [{ name: '@Tolvar-m3C11' }] });
    addDevice(sim.world, upstairs, { productType: 'WIM', productClass: 'ZO-K1' });
    await press(mother, /^Add another router/);
    await press(mother, 'Next');
    await press(mother, /^Add, ZO-K1/);
    await expect(mother.getByText('“ZO-K1” belongs to your home')).toBeVisible({ timeout: 60000 });
    await press(mother, /^Name it after its room/);
    await field(mother, 'Name it after its room').fill('Upstairs');
    await press(mother, 'OK');
    await expect(mother.getByText('“Upstairs” belongs to your home')).toBeVisible();
    joinClients();
    await press(mother, 'Done');
    await expect(mother.getByText('Everything is online')).toBeVisible();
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
    // It can be opened only once its state is known.
    await press(mother, /^Guest Wi-Fi .*Off$/);
    await field(mother, /^Wi-Fi name/)
      .first()
      .fill('Linden guests');
    await field(mother, 'Wi-Fi password').fill('welcome-in');
    await press(mother, 'Save');
    await answer(mother, 'OK');
    await expect(mother.getByRole('switch', { name: 'Guest Wi-Fi' })).toBeChecked();
    await openTab(mother, 'Home');
  });
  await step(father, 'her husband looks after it too', async () => {
    await open(father, 'homeDefault');
    await press(father, 'Add a router');
    await signInAtHome(father, 'homeDefault', his);
    await expect(father.getByRole('button', { name: his })).toBeVisible();
    await phone(father, 'wifi/join', { ssid: 'Linden', password: 'flat white 7' });
    await press(father, 'Add a router');
    await press(father, 'ZO-K1');
    await press(father, 'Next');
    await press(father, /^Add the router of “Linden”/);
    await field(father, "The router's password").fill('flat white 7');
    await press(father, 'Next');
    await expect(father.getByText(/don't reset it: they can invite you with “Share this home”/)).toBeVisible();
    await press(father, 'Done');
    await phone(father, 'clipboard', { text: await invite(mother, hers, /^Family/) });
    await father.reload();
    await father.getByRole('alertdialog').getByRole('button').last().click();
    await expect(father.getByText('Everything is online')).toBeVisible();
  });
});

test('homeDefault: an evening at home', async ({ browser }) => {
  test.slow();
  const [mother, installer] = await phones(browser, 2);
  if (!mother || !installer) return;
  const openMessage = (pageName: string) =>
    phone(mother, 'happen', {
      name: 'notification',
      data: { type: 'opened', extras: { openMode: 'local', pageName } },
    });
  await step(mother, 'the film stutters, and a message leads to the tools', async () => {
    await open(mother, 'homeDefault');
    await press(mother, 'Add a router');
    await signInAtHome(mother, 'homeDefault', '19900000003', 'Network-2026');
    await expect(mother.getByText('Everything is online')).toBeVisible();
    await openMessage('Discovery');
    await press(mother, 'Check my network');
    await answer(mother, 'OK');
    await expect(mother.frameLocator('iframe').getByText('The Internet line is fine')).toBeVisible();
    await press(mother, 'Back');
  });
  await step(mother, 'another leads to the speed test', async () => {
    await openMessage('SpeedTestIndex');
    await expect(mother.getByRole('heading', { name: 'Speed test' })).toBeVisible();
    await press(mother, 'Back');
    await openTab(mother, 'Home');
  });
  await step(installer, 'an installer helps from afar', async () => {
    await begin(installer, 'default', '19900000001', 'Network-2026');
    await phone(installer, 'clipboard', { text: await invite(mother, 'Sofia Berg', /^Installer/) });
    await installer.reload();
    await press(installer, 'Accept the project');
    await expect(project(installer, 'Birch Road 7')).toBeVisible();
  });
  await step(mother, 'the family moves', async () => {
    await press(mother, 'Birch Road 7, choose another home');
    await press(mother, 'Change “Birch Road 7”');
    await field(mother, 'What is this home called?').fill('Elm Court 4');
    await press(mother, 'Save');
    await expect(mother.getByRole('button', { name: 'Elm Court 4, choose another home' })).toBeVisible();
  });
  await step(mother, 'and looks what the new line asks for', async () => {
    await openTab(mother, 'Network');
    await press(mother, /^Internet access/);
    await expect(mother.getByRole('heading', { name: 'Internet access' })).toBeVisible();
  });
});
