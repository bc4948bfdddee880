import { type APIRequestContext, type Browser, expect, type Page, type Request } from '@playwright/test';
import { acknowledge, answer, begin, field, isolatedWorld, openTab, press, step, test } from './road';

const PASSWORD = 'Network-2026';

const sim = isolatedWorld();

/** Sets a time of day on the phone's own sheet. */
const setTime = async (page: Page, name: string, time: string) => {
  await press(page, new RegExp(`^${name}`));
  await field(page, name).fill(time);
  await press(page, 'OK');
};

/** Checks a visitor in on his own phone. */
const checkIn = async (request: APIRequestContext, userId: string, workshopCode: string) => {
  const login = await request.post('/cloud/cx/login/password', { data: { account: userId, password: PASSWORD } });
  const reply = await request.post('/cloud4/service/api/workshop/punch', {
    headers: { 'x-access-key': (await login.json()).key },
    multipart: { punch: JSON.stringify({ userId, workshopCode }) },
  });
  expect(await reply.json()).toMatchObject({ code: 0 });
};

/** Lets the answers to such requests come once the page is drawn. */
const holdUp = (page: Page, requests: RegExp) =>
  page.route(/./, async (route) => {
    const request = route.request();
    if (requests.test(`${request.url()} ${request.postData()}`)) await page.waitForTimeout(1500);
    await route.fallback();
  });

/** Opens a partner's page about his company. */
const openCompany = async (browser: Browser, edition: 'intl' | 'default', account: string, late?: RegExp) => {
  const page = await (await browser.newContext({ baseURL: sim.url })).newPage();
  if (late) await holdUp(page, late);
  await begin(page, edition, account, PASSWORD);
  await openTab(page, 'Me');
  await page.getByRole('tab', { name: 'Company' }).click();
  return page;
};

const openWorkshops = async (browser: Browser) => {
  const page = await openCompany(browser, 'intl', 'rina@example.com');
  await press(page, /^Workshops/);
  return page;
};

test('intl: an organiser plans a workshop, changes it and sees who comes', async ({ browser }) => {
  const page = await openWorkshops(browser);
  await step(page, 'forgets the title', async () => {
    await press(page, 'Create event');
    await expect(page.getByRole('alert').first()).toContainText('title');
  });
  await step(page, 'gets the code', async () => {
    await field(page, 'Title').fill('Cabling by the lake');
    await field(page, 'Description').fill('Bring your tools.');
    await press(page, 'Back');
    await answer(page, 'Cancel');
    await setTime(page, 'Begins', '09:00');
    await setTime(page, 'Ends', '17:30');
    let goOn = () => {};
    const held = new Promise<void>((resolve) => {
      goOn = resolve;
    });
    const isMaking = (request: Request) => /workshop\/create/.test(request.postData() ?? '');
    await page.route(/proxy/, async (route) => {
      if (isMaking(route.request())) await held;
      await route.continue();
    });
    await press(page, 'Create event');
    // The user opens another page until the event has been created.
    await press(page, 'Kinds of events');
    const made = page.waitForResponse((response) => isMaking(response.request()));
    goOn();
    await made;
    await press(page, 'Back');
    await expect(page.getByRole('img', { name: 'QR code of the event' })).toBeVisible();
  });
  const code = /[A-Z0-9]{2,8}$/.exec(await page.getByText(/^Event code/).innerText())?.[0] ?? '';
  await press(page, 'Back');
  await press(page, /^Workshops/);
  await press(page, 'My workshops');
  await press(page, /^Cabling by the lake/);
  await step(page, 'gives it another name', async () => {
    await field(page, 'Title').fill('Cabling on the lake');
    await press(page, 'Save and show code');
    await expect(page.getByText(`Event code ${code}`)).toBeVisible();
  });
  await press(page, 'Back');
  await press(page, /^Attendance/);
  await expect(page.getByText('Who checks in with the code appears here.')).toBeVisible();
  await step(page, 'sees a visitor arrive', async () => {
    await checkIn(page.request, 'employee@example.com', code);
    await expect(page.getByText('employee@example.com')).toBeVisible({ timeout: 20000 });
  });
  await press(page, 'Back');
  await step(page, 'deletes the event', async () => {
    await press(page, 'Delete');
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
    await acknowledge(page, 'Deleted');
    await expect(page.getByText('Cabling on the lake')).toHaveCount(0);
  });
  await step(page, 'plans another one from the list, and is back at it', async () => {
    await press(page, 'New workshop');
    await field(page, 'Title').fill('Splicing by the lake');
    await field(page, 'Description').fill('Bring your tools.');
    await press(page, 'Create event');
    await page.getByRole('img', { name: 'QR code of the event' }).waitFor();
    await press(page, 'Back');
    await expect(page.getByText('Splicing by the lake')).toBeVisible();
  });
});

test('intl: the list of those who signed up stays after the sign-up is closed', async ({ browser }) => {
  const page = await openWorkshops(browser);
  await press(page, 'My workshops');
  await press(page, /^Meeting of the island resellers/);
  await page.getByRole('switch', { name: 'Public online meeting' }).click();
  await press(page, 'Save and show code');
  await page.getByRole('img', { name: 'QR code of the event' }).waitFor();
  await press(page, 'Back');
  await press(page, /^Signed up/);
  await expect(page.getByRole('button', { name: 'Email me this list' })).toBeVisible();
});

test('a partner’s pages hardly move when the code or the ranking comes late', async ({ browser }) => {
  const page = await openCompany(browser, 'intl', 'rina@example.com', /workshop\/qrcode/);
  let isBroken = true;
  await page.route(/proxy/, async (route) => {
    if (!isBroken || !route.request().postData()?.includes('workshop/qrcode')) return route.fallback();
    await page.waitForTimeout(1500);
    await route.fulfill({ json: { code: 5, msg: 'busy' } });
  });
  await step(page, 'opens the code for handing out kits, whose picture can’t be read', async () => {
    await press(page, /^Kit events/);
    await expect(page.getByRole('button', { name: /^All kit events/ })).toBeVisible();
    await expect(page.getByText('The QR code could not be fetched.')).toBeVisible();
    await expect(page.getByText('RINAKIT')).toBeVisible();
  });
  isBroken = false;
  await step(page, 'sees the picture', async () => {
    await press(page, 'Try again');
    await page.getByRole('img', { name: 'QR code of the event' }).waitFor();
  });

  for (const company of sim.world.documents.companies) company.teamType = 'Provider';
  const otherPage = await openCompany(browser, 'default', '19900000001', /publish\/(board|order)/);
  await step(otherPage, 'sees the first three of his region', async () => {
    const ownRank = otherPage.getByText('My rank by leads').locator('..');
    await expect(ownRank).toContainText('–');
    await otherPage.getByText('Lin Mei').waitFor();
    await expect(ownRank).toContainText('4');
  });
});
