import { values } from 'idb-keyval';
import { fromBase64 } from '#/core/base64';
import { commonDelay } from '#/core/helpers/time';
import { encipher } from '#/core/textCipher';
import { secureStore } from '#/platform/secureStore';
import { storage } from '#/platform/storage';
import type { AppSlice } from './types';

type Run = {
  store: typeof import('./store').store;
  persistor: typeof import('./store').persistor;
  appActions: typeof import('./actions').appActions;
};

let lastRun: Run | undefined;

/** Ends the last run and starts the store again with what is stored on the phone. */
const start = async (): Promise<Run> => {
  await lastRun?.persistor.flush();
  let run = {} as Run;
  jest.isolateModules(() => {
    jest.doMock('#/platform/storage', () => ({ storage }));
    jest.doMock('#/platform/secureStore', () => ({ secureStore }));
    run = { ...require('./store'), ...require('./actions') };
  });
  await run.persistor.restored;
  lastRun = run;
  return run;
};

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  jest.spyOn(console, 'error').mockImplementation(() => {});
});

const auth = { account: 'a@example.com', userFlag: 'u_1', key: 'the-login-key' };

test('five slices survive a restart, with encrypted secrets and without temporary fields', async () => {
  const firstRun = await start();
  for (const action of [
    firstRun.appActions.setNimboAuth(auth),
    firstRun.appActions.setWebTunnel({ webPwd: 'device-password' }),
    firstRun.appActions.setVideoRandom(5),
    firstRun.appActions.setProductTipShow(false),
    firstRun.appActions.setAggregateList([1]),
  ]) {
    firstRun.store.dispatch(action);
  }
  await firstRun.persistor.flush();
  const storedText = (await values()).join();
  expect(storedText).toContain('a@example.com');
  expect(storedText).not.toContain('the-login-key');
  expect(storedText).not.toContain('device-password');

  const { store } = await start();
  const state = store.getState();
  expect(state.app.nimboAuth).toEqual(auth);
  expect(state.app.webTunnel).toBeUndefined();
  expect([state.home.videoRandom, state.guide.productTipShow, state.switch.aggregateList]).toEqual([5, false, []]);
});

test.each([
  ['lost', () => secureStore.removeItem('atRest')],
  ['damaged', () => secureStore.setItem('atRest', 'c2hvcnQ=')],
])('a damaged slice loses only that slice, a %s key only the login', async (_, spoil) => {
  const firstRun = await start();
  firstRun.store.dispatch(firstRun.appActions.setNimboAuth(auth));
  const { store: second } = await start();
  expect(second.getState().app.nimboAuth).toEqual(auth);
  await lastRun?.persistor.flush();
  await storage.setItem('root:home', '{"videoRandom":"5","_per');
  await spoil();
  const { store } = await start();
  const { home, app, guide } = store.getState();
  expect(home.videoRandom).toBe(3);
  expect(app.nimboAuth).toBeUndefined();
  expect(app.accountList).toEqual(['a@example.com']);
  expect(guide.productTipShow).toBe(false);
});

test('fields that an earlier version stored are read', async () => {
  await lastRun?.persistor.flush();
  const sealed = encipher(JSON.stringify(auth), fromBase64((await secureStore.getItem('atRest')) ?? ''));
  const mark = '{"version":-1,"rehydrated":true}';
  const texts = { nimboAuth: JSON.stringify(sealed), userInfo: 'null', schemeId: '"x"', _persist: mark };
  await storage.setItem('root:app', JSON.stringify(texts));
  const { app } = (await start()).store.getState();
  expect(app).toEqual({ nimboAuth: auth, userInfo: null, schemeId: 'x' });
});

describe('a phone whose storage fails for a while', () => {
  const refuse = (what: jest.SpyInstance) => what.mockRejectedValue(new Error('not now'));

  test('a slow write does not overtake the next one', async () => {
    const { store, appActions, persistor } = await start();
    const { setItem } = storage;
    const slow = jest.spyOn(storage, 'setItem').mockImplementation(async (key, text) => {
      if (text.includes('slow')) await commonDelay(60);
      return setItem(key, text);
    });
    store.dispatch(appActions.setNimboAuth(auth));
    store.dispatch(appActions.setSchemeId('slow'));
    await commonDelay(20);
    store.dispatch(appActions.setSchemeId(''));
    store.dispatch(appActions.clearAccount());
    await persistor.flush();
    await commonDelay(80);
    slow.mockRestore();
    expect((await start()).store.getState().app).toMatchObject({ nimboAuth: null, schemeId: '' });
  });

  test('fields that could not be read at one start are not overwritten', async () => {
    const firstRun = await start();
    firstRun.store.dispatch(firstRun.appActions.setNimboAuth(auth));
    firstRun.store.dispatch(firstRun.appActions.getArticleList([1]));
    await firstRun.persistor.flush();

    const once = jest.spyOn(storage, 'getItem').mockRejectedValueOnce(new Error('busy'));
    expect((await start()).store.getState().app.nimboAuth).toEqual(auth);
    once.mockRestore();

    const never = refuse(jest.spyOn(storage, 'getItem'));
    const { store, appActions, persistor } = await start();
    store.dispatch(appActions.setSchemeId('mine'));
    store.dispatch(appActions.setVideoRandom(7));
    await persistor.flush();
    never.mockRestore();
    const { app, home } = (await start()).store.getState();
    expect(app).toMatchObject({ nimboAuth: auth, schemeId: 'mine' });
    expect(home).toMatchObject({ articleList: [1], videoRandom: 7 });
  });

  test('a login survives a start at which its key cannot be read, unless it ends meanwhile', async () => {
    const firstRun = await start();
    firstRun.store.dispatch(firstRun.appActions.setNimboAuth(auth));
    await firstRun.persistor.flush();
    for (const isEnded of [false, true]) {
      const locked = refuse(jest.spyOn(secureStore, 'getItem'));
      const { store, appActions, persistor } = await start();
      store.dispatch(isEnded ? appActions.clearAccount() : appActions.setSchemeId('other'));
      await persistor.flush();
      locked.mockRestore();
      expect((await start()).store.getState().app.nimboAuth).toEqual(isEnded ? null : auth);
    }
  });

  test('what the phone refuses to store is stored when the application leaves the front', async () => {
    const { store, appActions, persistor } = await start();
    const full = refuse(jest.spyOn(storage, 'setItem'));
    store.dispatch(appActions.setSchemeId('new'));
    await persistor.flush();
    full.mockRestore();
    await persistor.flush();
    lastRun = undefined;
    expect((await start()).store.getState().app.schemeId).toBe('new');
  });

  test('nothing is stored with a key that could not be stored itself', async () => {
    await lastRun?.persistor.flush();
    await secureStore.removeItem('atRest');
    const full = refuse(jest.spyOn(secureStore, 'setItem'));
    const { store, appActions, persistor } = await start();
    store.dispatch(appActions.setNimboAuth(auth));
    await persistor.flush();
    full.mockRestore();
    await persistor.flush();
    expect((await start()).store.getState().app.nimboAuth).toEqual(auth);
  });
});

test('the networks of a login that expired in an earlier version keep their owner', async () => {
  await lastRun?.persistor.flush();
  lastRun = undefined;
  const texts = { nimboAuth: 'null', account: 'null', accountList: '[null,"a@example.com","b@example.com"]' };
  await storage.setItem('root:app', JSON.stringify(texts));
  const { store, appActions } = await start();
  expect(store.getState().app.owner).toBe('a@example.com');
  store.dispatch(appActions.setAccountList(['c@example.com', 'a@example.com']));
  const second = await start();
  expect(second.store.getState().app.owner).toBe('a@example.com');
  second.store.dispatch(appActions.clearAccount(true));
  expect((await start()).store.getState().app.owner).toBeNull();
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

  test('a login without an account keeps the present one; signing out keeps the phone’s id', async () => {
    const app = await loggedIn('a', undefined);
    expect(app).toMatchObject({ account: 'a', accountList: [undefined, 'a'] });
    const { store, appActions } = await start();
    store.dispatch(appActions.setPhoneMac('phone'));
    store.dispatch(appActions.setUserInfo({ unionid: 'x' }));
    store.dispatch(appActions.clearAccount());
    expect(store.getState().app).toMatchObject({ nimboAuth: null, userInfo: null, phoneMac: 'phone' });
  });
});

test('an expired login that an earlier version stored still tells the owner of the networks', async () => {
  const { store, appActions } = await start();
  store.dispatch(appActions.setNimboAuth(auth));
  store.dispatch({ type: 'restoreSlices', slices: { app: { ...store.getState().app, owner: undefined } } });
  store.dispatch(appActions.clearAccount());
  expect(store.getState().app.owner).toBe(auth.account);
  store.dispatch(appActions.clearAccount(true));
  expect(store.getState().app.owner).toBeNull();
});

test('a network that another user shares is recognised on the clipboard, in every language', async () => {
  const { store, appActions } = await start();
  store.dispatch(appActions.setNimboAuth(auth));
  const { I18n, setLanguage } = require('#/core/text/I18n') as typeof import('#/core/text/I18n');
  const sharedNetwork = { networkName: 'Café *1*', shareCode: 'AB-12', account: 'b@example.com' };
  for (const language of ['en', 'zh']) {
    await setLanguage(language);
    store.dispatch(appActions.setClipboard(I18n.t('netShare.copyThisMessage', sharedNetwork)));
    expect(store.getState().app).toMatchObject({
      shareNet: true,
      shareParse: { networkName: 'Café *1*', shareCode: 'AB-12', accountName: 'b@example.com' },
    });
  }
  store.dispatch(
    appActions.setClipboard(I18n.t('netShare.copyThisMessage', { ...sharedNetwork, account: auth.account })),
  );
  expect(store.getState().app).toMatchObject({ shareNet: false, shareParse: null });
});
