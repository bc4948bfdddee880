import type { AppSlice } from './types';

type Run = {
  store: typeof import('./store').store;
  persistor: typeof import('./store').persistor;
  storage: typeof import('#/platform/storage').storage;
  appActions: typeof import('./actions').appActions;
};

let last: Run | undefined;

/** Ends the last run and starts the application's store anew, over what that left in the phone's storage. */
const start = async (): Promise<Run> => {
  await last?.persistor.flush();
  last?.persistor.pause();
  let run = {} as Run;
  jest.isolateModules(() => {
    run = { ...require('./store'), ...require('#/platform/storage'), ...require('./actions') };
  });
  const { persistor } = run;
  await new Promise<void>((resolve) => {
    const look = () => persistor.getState().bootstrapped && resolve();
    persistor.subscribe(look);
    look();
  });
  last = run;
  return run;
};

// The simulated phone keeps its key in the page's session storage, which a restart does not empty.
const session = new Map<string, string>();
Object.assign(globalThis, {
  sessionStorage: {
    getItem: (key: string) => session.get(key) ?? null,
    setItem: (key: string, value: string) => session.set(key, value),
    removeItem: (key: string) => session.delete(key),
  },
});

const auth = { account: 'a@example.com', userFlag: 'u_1', key: 'the-login-key' };

test('five slices survive a restart, secrets enciphered, and passing things do not', async () => {
  const first = await start();
  for (const action of [
    first.appActions.setNimboAuth(auth),
    first.appActions.setWebTunnel({ webPwd: 'device-password' }),
    first.appActions.setVideoRandom(5),
    first.appActions.setProductTipShow(false),
    first.appActions.setAggregateList([1]),
  ]) {
    first.store.dispatch(action);
  }
  await first.persistor.flush();
  const written = (await Promise.all((await first.storage.getAllKeys()).map(first.storage.getItem))).join();
  expect(written).toContain('a@example.com');
  expect(written).not.toContain('the-login-key');
  expect(written).not.toContain('device-password');

  const { store } = await start();
  const state = store.getState();
  expect(state.app.nimboAuth).toEqual(auth);
  expect(state.app.webTunnel).toBeUndefined();
  expect([state.home.videoRandom, state.guide.productTipShow, state.switch.aggregateList]).toEqual([5, false, []]);
});

test.each([
  ['lost', () => session.clear()],
  ['damaged', () => session.forEach((_, name) => void session.set(name, 'c2hvcnQ='))],
])('a damaged slice costs that slice alone, a %s key the login alone', async (_, spoil) => {
  const first = await start();
  first.store.dispatch(first.appActions.setNimboAuth(auth));
  const { storage, store: second } = await start();
  expect(second.getState().app.nimboAuth).toEqual(auth);
  await last?.persistor.flush();
  await storage.setItem('root:home', '{"videoRandom":"5","_per');
  spoil();
  const { store } = await start();
  const { home, app, guide } = store.getState();
  expect(home.videoRandom).toBe(3);
  expect(app.nimboAuth).toBeUndefined();
  expect(app.accountList).toEqual(['a@example.com']);
  expect(guide.productTipShow).toBe(false);
});

describe('the login record', () => {
  const loggedIn = async (...accounts: (string | undefined)[]): Promise<AppSlice> => {
    const { store, appActions } = await start();
    store.dispatch(appActions.setAccountList([]));
    for (const account of accounts) store.dispatch(appActions.setNimboAuth({ account, userFlag: 'u', key: 'k' }));
    return store.getState().app;
  };

  test('the twelve last accounts are kept, newest first and each once', async () => {
    const names = Array.from({ length: 13 }, (_, i) => `a${i}`);
    const { accountList } = await loggedIn(...names, 'a5');
    expect(accountList).toEqual(['a5', 'a12', 'a11', 'a10', 'a9', 'a8', 'a7', 'a6', 'a4', 'a3', 'a2', 'a1']);
  });

  test('a record without account keeps who is logged in; signing out keeps the list and the phone', async () => {
    const app = await loggedIn('a', undefined);
    expect(app).toMatchObject({ account: 'a', accountList: [undefined, 'a'] });
    const { store, appActions } = await start();
    store.dispatch(appActions.setPhoneMac('phone'));
    store.dispatch(appActions.setUserInfo({ unionid: 'x' }));
    store.dispatch(appActions.clearAccount());
    expect(store.getState().app).toMatchObject({ nimboAuth: null, userInfo: null, phoneMac: 'phone' });
  });
});

test('a message on the clipboard that offers a network is recognised, in every language, and one’s own is not', async () => {
  const { store, appActions } = await start();
  store.dispatch(appActions.setNimboAuth(auth));
  const { I18n, setLanguage } = require('#/core/text/I18n') as typeof import('#/core/text/I18n');
  const offer = { networkName: 'Café *1*', shareCode: 'AB-12', account: 'b@example.com' };
  for (const language of ['en', 'zh']) {
    await setLanguage(language);
    store.dispatch(appActions.setClipboard(I18n.t('netShare.copyThisMessage', offer)));
    expect(store.getState().app).toMatchObject({
      shareNet: true,
      shareParse: { networkName: 'Café *1*', shareCode: 'AB-12', accountName: 'b@example.com' },
    });
  }
  store.dispatch(appActions.setClipboard(I18n.t('netShare.copyThisMessage', { ...offer, account: auth.account })));
  expect(store.getState().app).toMatchObject({ shareNet: false, shareParse: null });
});
