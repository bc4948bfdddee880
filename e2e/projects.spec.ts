import { type Browser, expect, type Locator, type Page } from '@playwright/test';
import { type Simulator, startSimulator } from '../simulator/start';
import { takeShifts } from './layoutShift';
import { begin, newAccount, openTab, phone, project, secondPhone, step, test } from './road';

const choose = async (page: Page, name: string, act: string) => {
  await page.getByRole('button', { name: `More about ${name}` }).click();
  await page.getByRole('menuitem', { name: act }).click();
};

const editions = [
  {
    edition: 'intl',
    installer: 'installer@example.com',
    remove: 'Delete',
    invite: async (page: Page) => {
      await page.getByRole('button', { name: 'Copy' }).click();
      await expect(page.getByText('Copied')).toBeVisible();
    },
  },
  {
    edition: 'default',
    installer: '19900000001',
    remove: 'Remove',
    invite: async (page: Page) => {
      await page.getByRole('button', { name: 'Send invitation' }).click();
      await expect(page.getByRole('dialog')).toContainText('on the clipboard');
    },
  },
] as const;

for (const { edition, remove, invite } of editions) {
  test(`${edition}: a colleague takes over a project that is shared with him`, { tag: '@slowPhone' }, async ({
    page,
    browser,
    request,
  }) => {
    const [owner, colleague] = await Promise.all([
      newAccount(request, edition, ['Corner Bakery', 'Harbor Gym']),
      newAccount(request, edition),
    ]);
    await begin(page, edition, owner);
    await step(page, 'shares a project', async () => {
      await choose(page, 'Corner Bakery', 'Share');
      await expect(page.getByText('Not shared with anybody')).toBeVisible();
      await page.getByRole('button', { name: 'Invite somebody' }).click();
      await invite(page);
    });
    const { text } = await phone(page, 'clipboard');

    const otherPage = await secondPhone(browser);
    await begin(otherPage, edition, colleague);
    await step(otherPage, 'copies the message and opens the application', async () => {
      await phone(otherPage, 'clipboard', { text });
      await otherPage.reload();
      const offer = otherPage.getByRole('dialog', { name: 'A project for you' });
      await expect(offer).toContainText(owner);
      await expect(offer).toContainText('Corner Bakery');
    });
    await step(otherPage, 'taps beside it, and is asked again when he comes back', async () => {
      // A sheet ignores clicks just after it has opened.
      await expect(async () => {
        await otherPage.mouse.click(200, 700);
        await expect(otherPage.getByRole('dialog', { name: 'A project for you' })).toBeHidden({ timeout: 1000 });
      }).toPass();
      await otherPage.reload();
    });
    await step(otherPage, 'takes it over', async () => {
      await otherPage.getByRole('button', { name: 'Accept the project' }).click();
      await expect(project(otherPage, 'Corner Bakery')).toBeVisible();
      await expect(project(otherPage, 'Harbor Gym')).toBeHidden();
    });
    await step(otherPage, 'opens it', async () => {
      await project(otherPage, 'Corner Bakery').click();
      await expect(otherPage.getByRole('heading', { name: 'Corner Bakery' })).toBeVisible();
    });
  });

  test(`${edition}: the projects are listed without a connection`, async ({ page, request }) => {
    const account = await newAccount(request, edition, ['Corner Bakery']);
    await begin(page, edition, account);
    await expect(project(page, 'Corner Bakery')).toBeVisible();
    await phone(page, 'wifi/enable', { on: false });
    await phone(page, 'cellular', { on: false });
    await page.route(/^https?:\/\/[^/]+\/cloud/, (call) => call.abort());
    await step(page, 'opens the application there', async () => {
      await page.reload();
      await expect(project(page, 'Corner Bakery')).toBeVisible();
      await expect(page.getByText('No Internet')).toBeVisible({ timeout: 15000 });
    });
    await step(page, 'finds a tab whose code has not come, and the others still there', async () => {
      const code = /\/UserCenter[^/]*\.(js|bundle)/;
      await page.route(code, (call) => call.abort());
      await openTab(page, 'Me');
      await expect(page.getByText('There is no connection')).toBeVisible();
      await openTab(page, 'Projects');
      await expect(project(page, 'Corner Bakery')).toBeVisible();
      await page.unroute(code);
      await openTab(page, 'Me');
      await page.getByRole('button', { name: 'Try again' }).click();
      await expect(page.getByRole('heading', { name: 'Me', exact: true })).toBeVisible();
    });
  });

  test(`${edition}: a deleted project disappears from every phone`, async ({ page, browser, request }) => {
    const account = await newAccount(request, edition, ['Corner Bakery', 'Harbor Gym']);
    await begin(page, edition, account);
    await step(page, 'thinks better of it', async () => {
      await choose(page, 'Corner Bakery', remove);
      await page.getByRole('button', { name: 'Keep it' }).click();
      await expect(project(page, 'Corner Bakery')).toBeVisible();
    });
    await step(page, 'deletes it', async () => {
      await choose(page, 'Corner Bakery', remove);
      await page.getByRole('alertdialog').getByRole('button', { name: remove }).click();
      await expect(project(page, 'Corner Bakery')).toBeHidden();
    });
    const otherPage = await secondPhone(browser);
    await step(otherPage, 'looks on another phone', async () => {
      await begin(otherPage, edition, account);
      await expect(project(otherPage, 'Harbor Gym')).toBeVisible();
      await expect(async () => {
        await otherPage.reload();
        await expect(project(otherPage, 'Harbor Gym')).toBeVisible();
        await expect(project(otherPage, 'Corner Bakery')).toBeHidden({ timeout: 1000 });
      }).toPass();
    });
  });
}

/** Types and scrolls faster than the list can be drawn, so that it gets longer and shorter all the time. */
const changeHisMind = (search: Locator) =>
  search.evaluate(async (input: HTMLInputElement) => {
    const words = ['h', 'harbor office 1', '', 'zzz', 'o', 'villa 12'];
    const set = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;
    for (let i = 0; i < 120; i++) {
      set?.call(input, words[i % words.length]);
      input.dispatchEvent(new Event('input', { bubbles: true }));
      for (const list of document.querySelectorAll('div')) if (list.scrollTop || i % 7 === 0) list.scrollTop = i * 30;
      await new Promise((done) => setTimeout(done, (i * 7) % 50));
    }
  });

test.describe('among 5,000 networks', () => {
  let sim: Simulator;
  test.beforeAll(async () => {
    // With `BASE_URL` the pages come from the bundler, as in the other tests.
    sim = await startSimulator({ site: 'large', networks: 5000, speed: 5, devServer: process.env.BASE_URL });
  });
  test.afterAll(() => sim.close());

  const openPage = (browser: Browser) => browser.newPage({ baseURL: sim.url });

  for (const { edition, installer } of editions) {
    test(`${edition}: an office with warnings is found and opened`, async ({ browser }) => {
      test.slow();
      const page = await openPage(browser);
      await begin(page, edition, installer, 'Network-2026');
      await step(page, 'types a part of the name', async () => {
        const search = page.getByRole('searchbox', { name: 'Search projects' });
        await changeHisMind(search);
        await search.fill('');
        // The list scrolls up to its first match while the user types on.
        await page.mouse.move(200, 600);
        await page.mouse.wheel(0, 50);
        await search.pressSequentially('harbor office', { delay: 20 });
        await expect(search).toHaveValue('harbor office');
        await expect(project(page, 'Harbor Office 11')).toBeVisible();
      });
      await step(page, 'keeps those with warnings', async () => {
        await page.getByRole('button', { name: 'Alarms', exact: true }).click();
        await page.getByRole('radio', { name: 'With alarms' }).click();
        await page.getByRole('button', { name: 'OK' }).click();
        // On a new phone the warnings of so many networks come after their names.
        await expect(project(page, 'Harbor Office 211')).toBeVisible({ timeout: 60000 });
        await expect(project(page, 'Harbor Office 11')).toBeHidden();
        // So many projects are still being read while he searches: the list changes with each answer.
        takeShifts();
      });
      await step(page, 'opens one', async () => {
        await project(page, 'Harbor Office 211').click();
        await page.getByRole('button', { name: 'Manage through the cloud' }).click();
        await expect(page.getByRole('heading', { name: 'Harbor Office 211' })).toBeVisible();
      });
    });
  }
});
