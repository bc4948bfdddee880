/*
 * Turns new devices into a network on site, as an installer does it, including the interruptions
 * on the way. The helpers follow the order of the work: `findDevices` joins the devices' Wi-Fi and
 * waits for the search, `nameProject` fills in the first form, and `nameWifi` comes after the
 * network exists. The two long tests work in the common world with different routers, so neither
 * uses up the other's devices. The first test needs the same router as the second and therefore
 * has a world of its own.
 */
import { expect, type Page } from '@playwright/test';
import {
  answer,
  begin,
  field,
  isolatedWorld,
  newAccount,
  phone,
  press,
  project,
  restart,
  step,
  test,
  world,
} from './road';

/** Chooses a Wi-Fi in the phone's own list. */
const chooseWifi = (page: Page, ssid: string) =>
  page.getByRole('dialog', { name: 'Wi-Fi', exact: true }).getByRole('button', { name: ssid }).click();

/** Joins the Wi-Fi of new devices and finds them. The phone is on the hotel's Wi-Fi before. */
const findDevices = async (page: Page, ssid: string, count: number) => {
  // The phone has to join the devices' Wi-Fi before the search can begin. The heading must carry
  // the exact count: with 4, "14 devices found" doesn't match, because the pattern is anchored at
  // both ends.
  await press(page, 'New project');
  await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
  await press(page, 'The devices are ready');
  await press(page, 'Add another');
  await chooseWifi(page, ssid);
  await expect(page.getByRole('heading', { name: new RegExp(`^${count} devices? found$`) })).toBeVisible({
    timeout: 60000,
  });
};

const nameProject = async (page: Page, name: string) => {
  await press(page, 'Set up');
  // Typed with a space at the end, while later checks look for the name without it. They hold only
  // if the form trims what was typed.
  await field(page, 'Project name').fill(suggested(name));
  await field(page, 'Password of the devices').fill('Harbour-2026');
  await press(page, 'Next');
};

/** Phone keyboards add a space after a suggested word. */
const suggested = (name: string) => `${name} `;

const nameWifi = async (page: Page, name: string, password = 'flat white 7') => {
  // Here too the space must be gone later: the phone's Wi-Fi is compared with the plain name.
  await field(page, 'Name').fill(suggested(name));
  await field(page, 'Password').fill(password);
  await press(page, 'Save');
};

test.describe('a single device', () => {
  // The other tests make the same devices a network.
  const sim = isolatedWorld();

  test('intl: an installer who has joined it chooses another Wi-Fi', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', await newAccount(page.request, 'intl'));
    await press(page, 'New project');
    await page.getByRole('button', { name: /^Join the Wi-Fi/ }).click();
    await press(page, 'The devices are ready');
    await press(page, 'Add another');
    await chooseWifi(page, '@Tolvar-s5C21');
    // The Wi-Fi joined first brings up a question instead of a list of devices; this answer leads
    // back to the choice of Wi-Fi.
    await answer(page, 'Choose another');
    await chooseWifi(page, '@Tolvar-m7F3A');
    await expect(page.getByRole('heading', { name: '4 devices found' })).toBeVisible({ timeout: 60000 });
  });
});

test('intl: an installer makes new devices a network, and goes on after a restart', async ({
  page: firstPage,
  request,
}) => {
  test.setTimeout(240000);
  const name = 'Harbour cafe';
  // Not a constant, because `restart` hands back the page to go on with. The steps below read the
  // variable when they run and so get the new one.
  let page = firstPage;
  await begin(page, 'intl', await newAccount(request, 'intl'));
  await step(page, 'finds the gateway and what hangs on it', () => findDevices(page, '@Tolvar-m7F3A', 4));
  await step(page, 'names the project', () => nameProject(page, name));
  await step(page, 'creates it without Internet, and the phone goes off', async () => {
    // The cloud never answers, so that the check doesn't end.
    await page.route(/\/cloud/, () => {});
    await press(page, 'Create');
    // Makes sure that the creation has reached its check before the phone goes off; a restart any
    // earlier would test another situation.
    await expect(page.locator('[aria-current="step"]', { hasText: 'Checking the new network' })).toBeVisible();
    page = await restart(page);
  });
  await step(page, 'finds it among the projects', async () => {
    await expect(project(page, name)).toBeVisible({ timeout: 60000 });
    // Asks the world again and again until the network is there. `objectContaining` compares the
    // two named fields and ignores the rest.
    await expect
      .poll(() => world(request, 'networks'))
      .toContainEqual(expect.objectContaining({ name, sceneType: 'SMB' }));
  });
  await step(page, 'gives it the Wi-Fi that it still lacks', async () => {
    await project(page, name).click();
    await press(page, 'Manage on site');
    await press(page, 'Set it up');
    await nameWifi(page, name);
    await expect(project(page, name)).toBeVisible({ timeout: 120000 });
    // Read once, without retries, so it has to come after the long wait above.
    expect(await phone(page, 'wifi')).toMatchObject({ ssid: name });
  });
});

test('intl: an installer makes new devices a network around a command-line router', async ({ page, request }) => {
  test.setTimeout(240000);
  const name = 'Riverside bakery';
  await begin(page, 'intl', await newAccount(request, 'intl'));
  await step(page, 'finds the router and its access points', () => findDevices(page, '@Tolvar-m4D7E', 3));
  await step(page, 'names the project', () => nameProject(page, name));
  await step(page, "enters the provider's account", async () => {
    await page.getByRole('radio', { name: 'PPPoE' }).click();
    await press(page, 'Create');
    // Create is pressed before any account is typed; the page responds with the line and the
    // fields to fill in.
    await expect(page.getByText(/^WAN0: /)).toBeVisible();
    await field(page, 'Account').fill('bakery@isp');
    // Holds a space and both kinds of quotation marks, which would break a command that took them
    // over unescaped.
    await field(page, 'Password').fill(`it's "ours"`);
  });
  await step(page, 'corrects the account after the devices have not answered', async () => {
    // The pattern fits every address, and the body decides: requests that carry `acConfig.set` are
    // cut off. The others, also those without a body, go on through `fallback`.
    await page.route(/./, (route) =>
      route.request().postData()?.includes('acConfig.set') ? route.abort() : route.fallback(),
    );
    await press(page, 'Create');
    await press(page, 'Change');
    // Must come before the next Create, which would otherwise fail in the same way.
    await page.unrouteAll();
    await field(page, 'Account').fill('bakery-2@isp');
  });
  await step(page, 'looks for the devices once more, and still finds what was typed', async () => {
    await press(page, 'Back');
    await press(page, 'Back');
    await press(page, 'Look again');
    // Exact, because "Set up" is also the beginning of longer button names. The click itself waits
    // up to a minute for the search to end.
    await page.getByRole('button', { name: 'Set up', exact: true }).click({ timeout: 60000 });
    await expect(field(page, 'Project name')).toHaveValue(name);
    await press(page, 'Next');
    await expect(field(page, 'Account')).toHaveValue('bakery-2@isp');
  });
  await step(page, 'creates the network', async () => {
    await press(page, 'Create');
    await press(page, 'Got it');
    await expect(page.getByRole('heading', { name: `${name} is set up` })).toBeVisible();
  });
  await step(page, 'gives it a Wi-Fi', async () => {
    await press(page, 'Name the Wi-Fi');
    // Twenty digits are more than the 16 allowed, so the form stays open with its hint. The second
    // call overwrites both fields, now with the default password of 12 characters.
    await nameWifi(page, name, '58291047365820194736');
    await expect(page.getByText('8 to 16 letters, digits or signs.')).toBeVisible();
    await nameWifi(page, name);
    await expect(page.getByText('Managed on site')).toBeVisible({ timeout: 120000 });
  });
});
