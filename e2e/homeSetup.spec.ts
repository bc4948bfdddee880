import { expect, type Page, test } from '@playwright/test';
import { devicesAt } from '../simulator/air';
import { addClients } from '../simulator/site/make';
import { type Edition, field, newAccount, open, ownTown, phone, press, signIn, step } from './road';

const town = ownTown({ forEach: true });

/** Somebody's tablet joins the Wi-Fi at that place. */
const joinTablet = (lanId: string) => {
  const { world } = town;
  const lan = world.lans.find(({ id }) => id === lanId);
  if (lan) addClients(world, lan, 1, devicesAt(world, lanId));
  Object.assign(world.clients.at(-1) ?? {}, { name: "Mia's tablet", online: true });
};

/** In the domestic edition the phone's carrier offers to do it first. */
const signInAtHome = async (page: Page, edition: Edition, account: string) => {
  if (edition === 'homeIntl') return signIn(page, account);
  await press(page, 'Log in another way');
  await press(page, 'Sign in with a password');
  await signIn(page, account);
  await press(page, 'I agree');
};

for (const edition of ['homeIntl', 'homeDefault'] satisfies Edition[]) {
  test(`${edition}: a new router, from its box to the first client`, async ({ browser }) => {
    const page = await browser.newPage({ baseURL: town.url });
    const account = await newAccount(page.request, edition);
    await step(page, 'signs in where the application asks for it', async () => {
      await open(page, edition);
      await press(page, 'Add a router');
      await signInAtHome(page, edition, account);
    });
    await step(page, 'says which router it is, and how its cables go', async () => {
      await press(page, 'Add a router');
      await press(page, 'ZO-K1');
      await expect(page.getByRole('heading', { name: 'Plug in the router' })).toBeVisible();
      await press(page, 'Next');
    });
    await step(page, 'joins its Wi-Fi', async () => {
      await press(page, 'Choose the Wi-Fi');
      await page
        .getByRole('dialog', { name: 'Wi-Fi', exact: true })
        .getByRole('button', { name: '@Tolvar-m2B90' })
        .click();
    });
    await step(page, 'gives the home its Wi-Fi', async () => {
      await field(page, 'Wi-Fi name').fill('Linden');
      await field(page, 'Wi-Fi password').fill('flat white 7');
      await press(page, 'Next');
    });
    await step(page, 'is on it, and the cloud knows the home', async () => {
      await expect(page.getByText('“Linden” is ready')).toBeVisible({ timeout: 90000 });
      await expect(page.getByText('This phone is on it already.')).toBeVisible();
      expect(await phone(page, 'wifi')).toMatchObject({ ssid: 'Linden' });
      expect(town.world.networks).toContainEqual(expect.objectContaining({ name: 'Linden', sceneType: 'DEWELLING' }));
    });
    await step(page, 'finds it on the home page, and there its first client', async () => {
      joinTablet('new-router');
      await press(page, 'Done');
      await expect(page.getByText('All is well')).toBeVisible();
      await expect(page.getByRole('button', { name: /^Linden, / })).toBeVisible();
      await expect(page.getByRole('button', { name: /^Mia's tablet/ })).toBeVisible();
    });
  });
}

test('homeIntl: another router takes the Wi-Fi further', async ({ browser }) => {
  const page = await browser.newPage({ baseURL: town.url });
  const dialog = (name: string) => page.getByRole('dialog', { name, exact: true });
  const stubborn = town.world.devices.find(({ lanId }) => lanId === 'new-router')?.documents ?? {};
  await step(page, 'looks for it from the home page, and joins the home’s Wi-Fi', async () => {
    await open(page, 'homeIntl');
    await press(page, 'Add a router');
    await signIn(page, 'owner@example.com', 'Network-2026');
    await expect(page.getByText('All is well')).toBeVisible();
    await press(page, 'Add');
    await press(page, "Extend this home's Wi-Fi");
    await press(page, 'Next');
    await press(page, 'Choose the Wi-Fi');
    await dialog('Wi-Fi')
      .getByRole('button', { name: /^BirchRoad7 / })
      .click();
    await dialog("The router's password").getByRole('textbox').fill('flat white 7');
    await press(page, 'OK');
    await dialog('That password is wrong. It may be the first one that your Wi-Fi had')
      .getByRole('textbox')
      .fill('Network-2026');
    await press(page, 'OK');
  });
  await step(page, 'hears why it may have failed, and tries again', async () => {
    stubborn.meshFault = true;
    await page
      .getByRole('button', { name: /^Add, ZO-K1/ })
      .first()
      .click();
    await expect(page.getByText('The router did not join')).toBeVisible({ timeout: 60000 });
    stubborn.meshFault = false;
    await press(page, 'Try again');
    await expect(page.getByText('“ZO-K1” belongs to your home')).toBeVisible({ timeout: 60000 });
  });
  await step(page, 'finds it on the home page', async () => {
    await press(page, 'Done');
    await expect(page.getByRole('button', { name: /^ZO-K1/ })).toBeVisible();
  });
  await step(page, 'takes it out of the home once it is broken', async () => {
    const router = town.world.devices.find(({ lanId, hostName }) => lanId === 'home' && hostName === 'ZO-K1');
    Object.assign(router ?? {}, { status: 'OFF' });
    await press(page, /^ZO-K1/);
    await press(page, 'Remove from this home');
    await press(page, 'Remove');
    await expect(page.getByText('All is well')).toBeVisible();
    await expect(page.getByRole('button', { name: /^ZO-K1/ })).toBeHidden();
  });
});
