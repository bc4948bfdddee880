import { expect, type Page } from '@playwright/test';
import { devicesAt } from '../simulator/air';
import { addClients } from '../simulator/site/make';
import { answer, type Edition, field, isolatedWorld, newAccount, open, phone, press, signIn, step, test } from './road';

const sim = isolatedWorld({ forEach: true });

/** Connects a tablet to the Wi-Fi at a place. */
const joinTablet = (lanId: string) => {
  const { world } = sim;
  const lan = world.lans.find(({ id }) => id === lanId);
  if (lan) addClients(world, lan, 1, devicesAt(world, lanId));
  Object.assign(world.clients.at(-1) ?? {}, { name: "Mia's tablet", online: true });
};

/** Signs in. The domestic edition first offers to do that through the carrier. */
const signInAtHome = async (page: Page, edition: Edition, account: string) => {
  if (edition === 'homeIntl') return signIn(page, account);
  await press(page, 'Log in another way');
  await press(page, 'Sign in with a password');
  await signIn(page, account);
  await press(page, 'I agree');
};

for (const edition of ['homeIntl', 'homeDefault'] satisfies Edition[]) {
  test(`${edition}: a new router, from its box to the first client`, async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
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
      // Phone keyboards add a space after a suggested word.
      await field(page, 'Wi-Fi name').fill('Linden ');
      await field(page, 'Wi-Fi password').fill('flat white 7');
      await press(page, 'Next');
    });
    await step(page, 'is on it, and the cloud knows the home', async () => {
      await expect(page.getByText('“Linden” is ready')).toBeVisible({ timeout: 90000 });
      await expect(page.getByText('This phone is on it already.')).toBeVisible();
      expect(await phone(page, 'wifi')).toMatchObject({ ssid: 'Linden' });
      expect(sim.world.networks).toContainEqual(expect.objectContaining({ name: 'Linden', sceneType: 'DEWELLING' }));
    });
    await step(page, 'finds it on the home page, and there its first client', async () => {
      joinTablet('new-router');
      await press(page, 'Done');
      await expect(page.getByText('Everything is online')).toBeVisible();
      await expect(page.getByRole('button', { name: /^Linden, / })).toBeVisible();
      await expect(page.getByRole('button', { name: /^Mia's tablet/ })).toBeVisible();
    });
  });
}

/** A new user joins the Wi-Fi of a new router whose line needs an account with the Internet provider. */
const joinRouterWithAccount = async (page: Page) => {
  const account = await newAccount(page.request, 'homeIntl');
  await open(page, 'homeIntl');
  await press(page, 'Add a router');
  await signIn(page, account);
  await press(page, 'Add a router');
  await press(page, 'ZO-K1');
  await press(page, 'Next');
  await press(page, 'Choose the Wi-Fi');
  const wifis = page.getByRole('dialog', { name: 'Wi-Fi', exact: true });
  await wifis.getByRole('button', { name: '@Tolvar-m6C18' }).click();
};

test('homeIntl: a step back keeps the account and the Wi-Fi that the user has entered', async ({ browser }) => {
  const page = await browser.newPage({ baseURL: sim.url });
  await step(page, 'joins the Wi-Fi of a router whose line needs an account', () => joinRouterWithAccount(page));
  const expectAccount = async (user: string, password: string) => {
    await expect(field(page, 'Account with the Internet provider')).toHaveValue(user);
    await expect(field(page, 'Its password')).toHaveValue(password);
  };
  await step(page, 'mistypes the password, and reads so without losing his place', async () => {
    await field(page, 'Account with the Internet provider').fill('linden@isp');
    await field(page, 'Its password').fill('Dial-2062');
    await press(page, 'Next');
    await expect(page.getByRole('button', { name: 'Use it anyway' })).toBeVisible();
  });
  await step(page, 'takes the account from the old router, and looks at the Wi-Fi again', async () => {
    await press(page, 'Take both from the old router');
    await press(page, 'Go on');
    await expectAccount('linden@isp', 'Dial-2026');
    await press(page, 'Back');
    await expect(page.getByRole('heading', { name: /@Tolvar-m6C18/ })).toBeVisible();
    await press(page, 'Next');
    await expectAccount('linden@isp', 'Dial-2026');
  });
  await step(page, 'names the Wi-Fi, and looks at the account again', async () => {
    await press(page, 'Next');
    await field(page, 'Wi-Fi name').fill('Linden');
    await field(page, 'Wi-Fi password').fill('flat white 7');
    await press(page, 'Back');
    await expectAccount('linden@isp', 'Dial-2026');
    await press(page, 'Next');
    await expect(field(page, 'Wi-Fi name')).toHaveValue('Linden');
    await expect(field(page, 'Wi-Fi password')).toHaveValue('flat white 7');
  });
  await step(page, 'leaves the setup, which then begins anew', async () => {
    await press(page, 'Back');
    await expectAccount('linden@isp', 'Dial-2026');
    await press(page, 'Back');
    await expect(page.getByRole('heading', { name: /@Tolvar-m6C18/ })).toBeVisible();
    await press(page, 'Back');
    await expect(page.getByRole('heading', { name: 'Plug in the router' })).toBeVisible();
    await press(page, 'Back');
    await expect(page.getByRole('button', { name: 'ZO-K1' })).toBeVisible();
    await press(page, 'Back');
    await press(page, 'Add a router');
    await press(page, 'ZO-K1');
    await press(page, 'Next');
    await expect(page.getByRole('heading', { name: /@Tolvar-m6C18/ })).toBeVisible();
    await press(page, 'Next');
    await expectAccount('', '');
  });
});

test('homeIntl: a setup that has failed at the Wi-Fi is completed after a look at the account', async ({ browser }) => {
  const page = await browser.newPage({ baseURL: sim.url });
  await step(page, 'takes the account from the old router', async () => {
    await joinRouterWithAccount(page);
    await press(page, 'Take both from the old router');
    await press(page, 'Go on');
    await press(page, 'Next');
  });
  await step(page, 'reads that the router has not taken its Wi-Fi', async () => {
    await page.route('**/lan/**', (route) => {
      const command = route.request().postData() ?? '';
      const isWifi = command.includes('"acConfig.set"') && command.includes('"wireless"');
      return isWifi ? route.fulfill({ json: { code: 3, error: 'busy' } }) : route.continue();
    });
    await field(page, 'Wi-Fi name').fill('Linden');
    await field(page, 'Wi-Fi password').fill('flat white 7');
    await press(page, 'Next');
    await expect(page.getByRole('alert')).toBeVisible({ timeout: 60000 });
    await page.unroute('**/lan/**');
  });
  await step(page, 'looks at the account again, and goes on', async () => {
    await press(page, 'Back');
    await press(page, 'Next');
    await press(page, 'Next');
    await expect(page.getByText('“Linden” is ready')).toBeVisible({ timeout: 90000 });
    expect(sim.world.networks.filter(({ name }) => name.startsWith('Linden'))).toHaveLength(1);
  });
});

/**
 * Sets up a new home router, from the home page to the page that says it has no Internet yet. `isReachable`: the phone
 * reaches the cloud.
 */
const setUpRouter = async (page: Page, isReachable: boolean) => {
  await press(page, 'Add a router');
  await press(page, 'ZO-K1');
  await press(page, 'Next');
  if (!isReachable) {
    await page.route('**/cloud/**', (route) => route.abort());
    await page.evaluate(() => Object.assign(window, { isFull: true }));
  }
  await press(page, 'Choose the Wi-Fi');
  await page.getByRole('dialog', { name: 'Wi-Fi', exact: true }).getByRole('button', { name: '@Tolvar-m2B90' }).click();
  await field(page, 'Wi-Fi name').fill('Linden');
  await field(page, 'Wi-Fi password').fill('flat white 7');
  await press(page, 'Next');
  if (!isReachable) await answer(page, 'Go on anyway');
  await expect(page.getByText('“Linden” has no Internet yet')).toBeVisible({ timeout: 90000 });
};

const enterAddress = async (page: Page) => {
  await press(page, /^Internet access/);
  await page.getByRole('radio', { name: 'Static IP' }).click();
  await field(page, 'IP address').fill('203.0.113.20');
  await field(page, 'IP address').blur();
  await expect(field(page, 'Gateway')).toHaveValue('203.0.113.1');
  await field(page, 'DNS server').fill('203.0.113.1');
  await press(page, 'Save');
};

for (const isReachable of [true, false]) {
  test(`homeIntl: a line that requires an address, and a phone ${isReachable ? 'with' : 'without'} Internet`, async ({
    browser,
  }) => {
    test.setTimeout(240000);
    // On a narrow phone, texts that come late need more lines.
    const page = await browser.newPage({ baseURL: sim.url, viewport: { width: 320, height: 640 } });
    await page.addInitScript(() => {
      const put = IDBObjectStore.prototype.put;
      IDBObjectStore.prototype.put = function (this: IDBObjectStore, ...entry: Parameters<typeof put>) {
        if ('isFull' in window) throw new DOMException('no room', 'QuotaExceededError');
        return put.apply(this, entry);
      };
    });
    const account = await newAccount(page.request, 'homeIntl');
    const lan = sim.world.lans.find(({ id }) => id === 'new-router');
    Object.assign(lan ?? {}, { internet: false, line: { dial: 'static' } });
    await step(page, 'sets the router up, and learns that it has no Internet', async () => {
      await open(page, 'homeIntl');
      await press(page, 'Add a router');
      await signIn(page, account);
      await setUpRouter(page, isReachable);
    });
    if (isReachable) {
      await step(page, 'enters the address at once', async () => {
        await enterAddress(page);
        await expect(page.getByText('“Linden” is ready')).toBeVisible({ timeout: 60000 });
        await press(page, 'Done');
      });
    } else {
      await step(page, 'makes room on the phone, which could not store the home', async () => {
        const warning = page.getByRole('alert').filter({ hasText: /^This phone could not store your home/ });
        await press(page, 'Done');
        await answer(page, 'Cancel');
        await page.evaluate(() => Reflect.deleteProperty(window, 'isFull'));
        // The next change of the home stores it, too.
        await expect(async () => {
          if (await warning.isVisible()) await warning.getByText('Try again').click({ timeout: 1000 });
          await expect(warning).toBeHidden({ timeout: 1000 });
        }).toPass();
      });
      await step(page, 'finds the home on the home page all the same, and enters the address there', async () => {
        await press(page, 'Done');
        await expect(page.getByText("“Linden” can't be reached yet")).toBeVisible();
        await page.getByRole('tab', { name: 'Network', exact: true }).click();
        await enterAddress(page);
        await expect.poll(() => lan?.internet).toBe(true);
        await page.unroute('**/cloud/**');
        await page.getByRole('tab', { name: 'Home', exact: true }).click();
      });
    }
    await expect(page.getByText('Everything is online')).toBeVisible({ timeout: 60000 });
  });
}

test('homeIntl: a router that repeats another Wi-Fi shows up on the home page once it is online', async ({
  browser,
}) => {
  const page = await browser.newPage({ baseURL: sim.url });
  await step(page, 'joins its Wi-Fi', async () => {
    await open(page, 'homeIntl');
    await press(page, 'Add a router');
    await signIn(page, 'owner@example.com', 'Network-2026');
    await expect(page.getByText('Everything is online')).toBeVisible();
    await press(page, 'Add');
    await press(page, 'Set up a new router');
    await press(page, 'ZO-K1');
    await press(page, 'Next');
    await phone(page, 'wifi/join', { ssid: 'BirchRoad7', password: 'Birch-2026' });
    await phone(page, 'wifi/leave');
    const wifis = page.getByRole('dialog', { name: 'Wi-Fi', exact: true });
    // The phone joins it with the first press, and is on it already with the second.
    for (const wifi of [/^BirchRoad7 -/, /^BirchRoad7 ?Connected/]) {
      await press(page, 'Choose the Wi-Fi');
      await wifis.getByRole('button', { name: wifi }).click();
      await expect(page.getByText('“BirchRoad7” belongs to one of your homes already')).toBeVisible();
    }
    await press(page, 'Choose the Wi-Fi');
    await wifis.getByRole('button', { name: '@Tolvar-m4D7E' }).click();
    await expect(page.getByText('No home router answers on “@Tolvar-m4D7E”')).toBeVisible();
    await press(page, 'Another Wi-Fi');
    await wifis.getByRole('button', { name: '@Tolvar-m3E51' }).click();
  });
  await step(page, 'gives it the password of the other Wi-Fi', async () => {
    await press(page, /^Use another Wi-Fi/);
    await press(page, /^BirchRoad7/);
    await field(page, /password/i)
      .first()
      .fill('Birch-2026');
    await press(page, 'Back');
    await press(page, /^BirchRoad7/);
    await expect(field(page, /password/i).first()).toHaveValue('Birch-2026');
    // The router may be online before the user has come back to the home page. The phone learns it only later.
    await page.route('**/cloud/**', (route) => route.abort());
    await press(page, 'Next');
    await press(page, 'Done');
  });
  await step(page, 'reads that it is on its way, and then sees its home', async () => {
    await expect(page.getByText('“BirchRoad7_plus” is set up and appears here')).toBeVisible();
    await page.unroute('**/cloud/**');
    await expect(page.getByText('“BirchRoad7_plus” is online now')).toBeVisible({ timeout: 60000 });
    await press(page, 'See');
    await expect(page.getByRole('button', { name: /^BirchRoad7_plus, / })).toBeVisible();
  });
});

test('homeIntl: another router takes the Wi-Fi further', async ({ browser }) => {
  const page = await browser.newPage({ baseURL: sim.url });
  const dialog = (name: string) => page.getByRole('dialog', { name, exact: true });
  const stubborn = sim.world.devices.find(({ lanId }) => lanId === 'new-router')?.documents ?? {};
  await step(page, 'looks for it from the home page, and joins the home’s Wi-Fi', async () => {
    await open(page, 'homeIntl');
    await press(page, 'Add a router');
    await signIn(page, 'owner@example.com', 'Network-2026');
    await expect(page.getByText('Everything is online')).toBeVisible();
    await press(page, 'Add');
    await press(page, "Extend this home's Wi-Fi");
    await press(page, 'Next');
    await press(page, 'Choose the Wi-Fi');
    await dialog('Wi-Fi')
      .getByRole('button', { name: /^BirchRoad7 / })
      .click();
    await dialog("The router's password. It may be the first one that your Wi-Fi had")
      .getByRole('textbox')
      .fill('flat white 7');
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
    const router = sim.world.devices.find(({ lanId, hostName }) => lanId === 'home' && hostName === 'ZO-K1');
    Object.assign(router ?? {}, { status: 'OFF' });
    await press(page, /^ZO-K1/);
    await press(page, 'Remove from this home');
    await press(page, 'Remove');
    await expect(page.getByText('Everything is online')).toBeVisible();
    await expect(page.getByRole('button', { name: /^ZO-K1/ })).toBeHidden();
  });
});
