import { expect, type Page } from '@playwright/test';
import { answer, isolatedWorld, newAccount, open, phone, press, signIn, step, test } from './road';

const sim = isolatedWorld();

const HOME = 'Birch Road 7';
const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

test('homeIntl: both parents look after the home, until one no longer shares it', async ({ browser }) => {
  test.slow();
  const [mother, father] = [await browser.newPage({ baseURL: sim.url }), await browser.newPage({ baseURL: sim.url })];
  await step(mother, 'The mother sets limits for the tablet', async () => {
    await open(mother, 'homeIntl');
    await press(mother, 'Sign in');
    await signIn(mother, 'owner@example.com', 'Network-2026');
    await press(mother, "Set limits, Leo's tablet");
    await answer(mother, 'Set limits');
    await expect(mother.getByRole('button', { name: 'Pause limits' })).toBeVisible();
    await press(mother, 'Back');
    await openTab(mother, 'Family');
    await expect(mother.getByRole('button', { name: 'Pause limits' })).toBeVisible();
    await openTab(mother, 'Home');
  });
  await step(mother, 'She invites the father', async () => {
    await press(mother, /^Sofia Berg/);
    await press(mother, 'Share this home');
    await press(mother, 'Copy invitation');
    await expect(mother.getByText('Copied.')).toBeVisible();
  });
  const { text } = await phone(mother, 'clipboard');
  await step(father, 'He accepts', async () => {
    const account = await newAccount(father.request, 'homeIntl');
    await open(father, 'homeIntl');
    await press(father, 'Sign in');
    await signIn(father, account);
    await expect(father.getByRole('heading', { name: 'No router yet' })).toBeVisible();
    await phone(father, 'clipboard', { text });
    await father.reload();
    await father.getByRole('alertdialog').getByRole('button').last().click();
    await expect(father.getByText('Everything is online')).toBeVisible();
  });
  await step(father, 'He opens the limits by the name of the tablet', async () => {
    await openTab(father, 'Family');
    await press(father, /^Leo's tablet/);
    await expect(father.getByRole('heading', { name: "Children's limits" })).toBeVisible();
  });
  const message = father.getByText(`${HOME} is no longer shared with you`).first();
  const isRead = expect(message).toBeVisible({ timeout: 60000 });
  await step(mother, 'She stops sharing the home', async () => {
    await mother.getByRole('button', { name: 'Back' }).last().click();
    await press(mother, 'Share this home');
    await press(mother, /^Stop sharing with/);
    await answer(mother, 'Stop');
    await expect(mother.getByText('No longer shared')).toBeVisible();
  });
  await step(father, 'He reads so at the latest when he changes something', async () => {
    const games = father.getByRole('switch', { name: 'Games' });
    // The page may have noticed it while it was read again.
    await games.click({ timeout: 5000 }).catch(() => {});
    await isRead;
    await expect(games).toBeHidden();
    await openTab(father, 'Home');
    await expect(father.getByRole('heading', { name: 'No router yet' })).toBeVisible();
    await expect(father.getByRole('alertdialog')).toBeHidden();
  });
});
