import { expect, type Page } from '@playwright/test';
import {
  begin,
  type Edition,
  newAccount,
  open,
  openTab,
  project,
  restart,
  signIn,
  signInAtHome,
  step,
  test,
} from './road';

const editions: Edition[] = ['intl', 'default', 'homeIntl', 'homeDefault'];

const homeOf = (page: Page, edition: Edition, account: string) =>
  edition.startsWith('home')
    ? page.getByRole('button', { name: account })
    : page.getByRole('heading', { name: 'Projects' });

for (const edition of editions) {
  test(`${edition}: the application stays signed in after a restart`, { tag: '@slowPhone' }, async ({
    page,
    request,
  }) => {
    const account = await newAccount(request, edition);
    await step(page, 'starts it for the first time', async () => {
      await open(page, edition);
      await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
    });
    await step(page, 'signs in', async () => {
      await page.getByRole('button', { name: 'Sign in' }).click();
      await (edition.startsWith('home') ? signInAtHome(page, edition, account) : signIn(page, account));
      await expect(homeOf(page, edition, account)).toBeVisible();
    });
    const again = await restart(page);
    await step(again, 'starts it anew', async () => {
      await expect(homeOf(again, edition, account)).toBeVisible();
    });
    await step(again, 'loads it again', async () => {
      await again.reload();
      await expect(homeOf(again, edition, account)).toBeVisible();
    });
  });
}

for (const edition of ['intl', 'default'] as const) {
  test(`${edition}: a message from the cloud's editors is shown once`, async ({ page, request }) => {
    const notice = { index: 7, noticeType: 'notice', title: 'New access points', content: 'Look at Products.' };
    const reply = { code: 0, banners: { list: [] }, notice: { list: [notice] } };
    await page.route(/\/usercenter\/home/, (call) => call.fulfill({ json: reply }));
    await open(page, edition);
    await page.getByRole('button', { name: 'Sign in' }).click();
    await signIn(page, await newAccount(request, edition, ['Corner Bakery']));
    const message = page.getByRole('dialog', { name: notice.title });
    await step(page, 'reads it', () => message.getByRole('button', { name: 'Got it' }).click());
    await step(page, 'starts the application anew', async () => {
      // Give the application time to store that the message was read.
      await page.waitForTimeout(500);
      const read = page.waitForResponse(/\/usercenter\/home/);
      await page.reload();
      await read;
      await expect(project(page, 'Corner Bakery')).toBeVisible();
      await expect(message).toBeHidden();
    });
  });
}

test('the chosen language stays', async ({ page, request }) => {
  const account = await newAccount(request, 'intl');
  await begin(page, 'intl', account);
  await step(page, 'chooses Chinese', async () => {
    await openTab(page, 'Me');
    await page.getByRole('button', { name: 'Settings' }).click();
    await page.getByRole('button', { name: /^Language/ }).click();
    await page.getByRole('radio', { name: /中文/ }).click();
    await expect(page.getByRole('button', { name: '设置' })).toBeVisible();
  });
  const again = await restart(page);
  await step(again, 'starts the application anew', async () => {
    await expect(again.getByRole('heading', { name: '项目', exact: true })).toBeVisible();
  });
});

/** Overwrites parts of what the application has stored, while it doesn't run, and starts it again. */
const damageStorage = async (page: Page, brokenSlices: Record<string, unknown>) => {
  const address = page.url();
  await page.goto('/settings.js');
  await page.evaluate(
    (slices) =>
      new Promise<void>((resolve, reject) => {
        const opening = indexedDB.open('keyval-store');
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const change = opening.result.transaction('keyval', 'readwrite');
          for (const [slice, value] of slices) change.objectStore('keyval').put(value, `root:${slice}`);
          change.oncomplete = () => resolve();
          change.onerror = () => reject(change.error);
        };
      }),
    Object.entries(brokenSlices),
  );
  await page.goto(address);
};

test('damaged storage loses only what was damaged', async ({ page, request }) => {
  const account = await newAccount(request, 'intl', ['Corner Bakery']);
  await begin(page, 'intl', account);
  await expect(project(page, 'Corner Bakery')).toBeVisible();

  await step(page, 'keeps the login when everything else is damaged', async () => {
    await damageStorage(page, { home: '{"homeData":', userCenter: 'null', guide: '[]', deviceTypeMap: 7 });
    await expect(project(page, 'Corner Bakery')).toBeVisible();
  });
  await step(page, 'starts without the login when that is damaged', async () => {
    await damageStorage(page, { app: '{"nimboAuth":"rubbish"' });
    await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
  });
  await step(page, 'signs in again', async () => {
    await page.getByRole('button', { name: 'Sign in' }).click();
    await signIn(page, account);
    await expect(project(page, 'Corner Bakery')).toBeVisible();
  });
});
