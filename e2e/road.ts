import { randomInt } from 'node:crypto';
import {
  type APIRequestContext,
  type Browser,
  expect,
  type Locator,
  type Page,
  test as playwrightTest,
} from '@playwright/test';
import type { Edition } from '../app/core/settings';
import { type Simulator, type SimulatorOptions, startSimulator } from '../simulator/start';
import { takeShifts, watchShifts } from './layoutShift';

// Helpers for all end-to-end tests. Each test uses accounts and phones of its own, so that all can run at once against
// one simulated world.

export type { Edition };

export const PASSWORD = 'Road-2026';

/** Playwright takes a picture of each page that is open when its context closes. Only a failed test needs it. */
const closePhones = async (browser: Browser) => {
  const hasPassed = test.info().errors.length === 0;
  for (const phone of browser.contexts()) {
    if (hasPassed) await Promise.all(phone.pages().map((page) => page.close()));
    await phone.close();
  }
};

/**
 * Closes all phones after each test: they would go on working beside the next ones. The test fails if a page has moved
 * too much by itself.
 */
export const test = playwrightTest.extend<{ closesPhones: undefined }>({
  closesPhones: [
    async ({ browser }, use) => {
      await use(undefined);
      await closePhones(browser);
      expect(takeShifts(), 'pages that move too much').toEqual({});
    },
    { auto: true },
  ],
});

let pictures = 0;

/** Runs one step of a test. With SHOTS=<folder> it saves a screenshot afterwards. */
export const step = async (page: Page, title: string, work: () => Promise<unknown>): Promise<void> => {
  await test.step(title, work);
  const { SHOTS } = process.env;
  // After a restart of the application the test goes on with another page.
  if (!SHOTS || page.isClosed()) return;
  const name = [...test.info().titlePath, `${++pictures}`.padStart(2, '0'), title].join(' ').replace(/[^\w ]+/g, '');
  // Let animations end.
  await page.waitForTimeout(500);
  await page.screenshot({ path: `${SHOTS}/${name}.png` });
};

// The application on its phone.

/** Prepares a page before it is opened. With `SLOW=4` each phone is four times slower than this machine. */
const prepare = async (page: Page) => {
  const rate = Number(process.env.SLOW ?? 1);
  await watchShifts(page);
  if (rate === 1) return;
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate });
};

/** Opens the application for the first time. */
export const open = async (page: Page, edition: Edition, lang = 'en') => {
  await prepare(page);
  // The bundler's web socket would reload the page when a source changes.
  await page.context().routeWebSocket(/./, () => {});
  await page.goto(`/?edition=${edition}&lang=${lang}`);
};

/**
 * Restarts the application on the same phone, and returns its new page. Copies the secure storage, which a browser
 * keeps for each tab only.
 */
export const restart = async (page: Page): Promise<Page> => {
  const secure = await page.evaluate(() => Object.entries(sessionStorage));
  const again = await page.context().newPage();
  await again.addInitScript((entries) => {
    for (const [name, value] of entries) if (sessionStorage.getItem(name) === null) sessionStorage.setItem(name, value);
  }, secure);
  const address = page.url();
  await page.close();
  await prepare(again);
  await again.goto(address);
  return again;
};

/** Returns a page on another phone. */
export const secondPhone = async (browser: Browser): Promise<Page> => (await browser.newContext()).newPage();

/** Reads or changes the phone's simulated surroundings: `phone(page, 'cellular', { on: false })`. */
export const phone = async (page: Page, path: string, body: object = {}) => {
  // The application stores the phone's id some time after its start.
  const id = `${await (await page.waitForFunction(() => localStorage.getItem('phone.id'))).jsonValue()}`;
  const reply = await page.request.post(`/phone/${path}`, { data: body, headers: { 'x-phone': id } });
  return reply.json();
};

export const field = (page: Page, name: string | RegExp): Locator => page.getByRole('textbox', { name, exact: true });

/** Presses a button of the page in front. A `name` as text must match exactly. */
export const press = async (page: Page, name: string | RegExp) => {
  await page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .last()
    .click();
};

/** Waits until a button no longer slides up with its panel: a press would hit the one below it. */
const comeToRest = (button: Locator) =>
  expect(async () => {
    const place = await button.boundingBox();
    await button.page().waitForTimeout(100);
    expect(await button.boundingBox()).toEqual(place);
  }).toPass();

/** Opens one of the project's tools. The panel that holds them all stays open until a screen comes over it. */
export const openTool = async (page: Page, name: string) => {
  const panel = page.getByRole('dialog', { name: 'All tools' });
  const opener = page.getByRole('button', { name: 'All tools', exact: true }).last();
  // While a question above them closes, neither can be used.
  await expect(panel.or(opener).first()).toBeVisible();
  if (!(await panel.isVisible())) {
    await opener.click();
  }
  const tool = panel.getByRole('button', { name, exact: true });
  await comeToRest(tool);
  await tool.click();
};

/** Answers a question of the application. */
export const answer = async (page: Page, name: string) => {
  await page.getByRole('alertdialog').getByRole('button', { name, exact: true }).click();
};

/** Opens a tab of the installer's home. */
export const openTab = (page: Page, name: 'Projects' | 'Discover' | 'Products' | 'Quotes' | 'Me') =>
  page.getByRole('tab', { name, exact: true }).click();

/** Finds a project in the list. */
export const project = (page: Page, name: string): Locator => page.getByRole('button', { name: `${name}, ` });

/** Opens a project on site, and enters the password of its devices. The phone must be on its Wi-Fi. */
export const openOnSite = async (page: Page, name: string, choice = /^Manage on site/) => {
  await project(page, name).click();
  await press(page, choice);
  await field(page, /password/i).fill('Network-2026');
  await press(page, 'OK');
};

export const signIn = async (page: Page, account: string, password = PASSWORD) => {
  await field(page, /^(Email address|Phone number)$/).fill(account);
  await field(page, 'Password').fill(password);
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
};

/** Signs in to a home edition once it asks for that. The domestic one first offers to sign in through the carrier. */
export const signInAtHome = async (page: Page, edition: Edition, account: string, password?: string) => {
  if (edition === 'homeDefault') {
    await page.getByRole('button', { name: 'Log in another way' }).click();
    await page.getByRole('button', { name: 'Sign in with a password' }).click();
  }
  await signIn(page, account, password);
  if (edition === 'homeDefault') await page.getByRole('button', { name: 'I agree' }).click();
};

/** Opens the application for the first time, and signs in to the installer's home. */
export const begin = async (page: Page, edition: 'intl' | 'default', account: string, password?: string) => {
  await open(page, edition);
  await page.getByRole('button', { name: 'Sign in' }).click();
  await signIn(page, account, password);
  await expect(page.getByRole('heading', { name: 'Projects' })).toBeVisible();
};

/** Waits for a message with this text, and presses "OK". */
export const acknowledge = async (page: Page, text: string | RegExp) => {
  const message = page.getByRole('alertdialog').filter({ hasText: text });
  await message.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(message).toBeHidden();
};

// The simulated world.

/**
 * Starts a simulated world for the tests of this file or `describe` alone. With `forEach` each test gets a new one,
 * because its changes would disturb the others.
 */
export const isolatedWorld = ({
  forEach = false,
  ...options
}: SimulatorOptions & { forEach?: boolean } = {}): Simulator => {
  const sim = {} as Simulator;
  const begin = async () => {
    Object.assign(sim, await startSimulator({ speed: 5, devServer: process.env.BASE_URL, ...options }));
  };
  if (forEach) {
    test.beforeEach(begin);
    test.afterEach(async ({ browser }) => {
      await closePhones(browser);
      await sim.close();
    });
  } else {
    test.beforeAll(begin);
    test.afterAll(() => sim.close());
  }
  return sim;
};

type Request = APIRequestContext;

/**
 * Reads a record of the simulated world, or changes some of its fields: `world(request, 'devices/<serial>', {...})`.
 */
export const world = async (request: Request, path: string, change?: object) => {
  const reply = change ? await request.patch(`/world/${path}`, { data: change }) : await request.get(`/world/${path}`);
  expect(reply.ok(), `/world/${path}`).toBe(true);
  return reply.json();
};

/** Returns the messages sent to an address or number, newest first. */
const lettersTo = async (request: Request, to: string) => {
  const page = await (await request.get('/console')).text();
  const rows = page.matchAll(/<tr><td>[^<]*<\/td><td>([^<]*)<\/td><td>([^<]*)<\/td><td>([^<]*)<\/td><\/tr>/g);
  return [...rows].filter(([, receiver]) => receiver === to).map(([, , code = '', text = '']) => ({ code, text }));
};

/** Returns the last code that was sent to the user. */
export const codeFor = async (request: Request, to: string): Promise<string> => {
  let code = '';
  await expect(async () => {
    code = (await lettersTo(request, to)).find((letter) => letter.code)?.code ?? '';
    expect(code, `a code for ${to}`).not.toBe('');
  }).toPass();
  return code;
};

/** Activates an account by the link in its mail. */
export const activate = async (request: Request, mail: string) => {
  const link = (await lettersTo(request, mail)).find(({ text }) => text.startsWith('Activation'))?.text;
  expect(link, `an activation link for ${mail}`).toBeTruthy();
  await request.get(`${link}`.replace('Activation: ', ''));
};

export const newMail = () => `road-${Date.now()}-${randomInt(1e6)}@example.com`;
export const newNumber = () => `1${randomInt(3e9, 1e10)}`;

const cloud = async (request: Request, path: string, data: object) => {
  const reply = await (await request.post(`/cloud/cx${path}`, { data })).json();
  expect(reply, path).toMatchObject({ code: 0 });
  return reply;
};

/** Registers and activates an account, and adds projects with these names. */
export const newAccount = async (request: Request, edition: Edition, projects: string[] = []): Promise<string> => {
  const isMail = edition === 'intl' || edition === 'homeIntl';
  const account = isMail ? newMail() : newNumber();
  if (isMail) {
    await cloud(request, '/account/register', { email: account, password: PASSWORD });
    await activate(request, account);
  } else {
    await request.get(`/cloud/cx/sms/send/tel/${account}`);
    const captcha = await codeFor(request, account);
    await cloud(request, '/account/register/phone', { tel: account, captcha, password: PASSWORD });
  }
  if (edition === 'intl') {
    // With the questions about his work answered, the user isn't asked at each start.
    await world(request, `accounts/${account}`, { documents: { profileAnswers: [1, 1, [1], 1, ['Road', null]] } });
  }
  for (const name of projects) await addProject(request, account, name);
  return account;
};

/** Adds a project to the account, as if made on another phone. */
export const addProject = async (request: Request, account: string, name: string) => {
  const { key } = await cloud(request, '/login/password', { account, password: PASSWORD });
  await cloud(request, `/networks/push?access_token=${key}`, { lnid: `road${randomInt(1e12)}`, name });
};

/** Ends all logins of the account by setting its password anew. */
export const expireLogins = async (request: Request, account: string) => {
  await cloud(request, '/ssoPass/checkcode', { account });
  const captcha = await codeFor(request, account);
  await cloud(request, '/account/password/forgotten', { account, captcha, password: PASSWORD });
};
