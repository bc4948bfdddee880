import { QueryObserver } from '@tanstack/react-query';
import { entries } from 'idb-keyval';
import { downloadPath, REPORTS_FOLDER } from '#/components/web/downloads';
import { commonDelay } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { configure } from '#/core/settings';
import { RESTORE } from '#/core/storage/keepSlices';
import { kvStorage } from '#/core/storage/kvStorage';
import { appActions } from '#/core/store/actions';
import type { MailForm } from '#/core/store/payloads';
import { navChanged } from '#/core/store/slices';
import { runWatchers, store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { type Fault, useFaultyLine } from '#/model/faultyLine.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { files } from '#/platform/files';
import { push } from '#/platform/push';
import { wechat } from '#/platform/socialShare';
import { storage } from '#/platform/storage';
import { nimboPost } from '#/services/cloud/transport';
import { useSimulator } from '#/testing/simulator';
import { getUserAccountInfo, getUserActivateState } from './shared/accountState';
import { freshCredentials } from './shared/freshCredentials';
import { openLogin } from './shared/session';
import { logInWithWechat } from './signIn/wechatLogin';
import './watchers';

const opened: string[] = [];
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  reset: (routes: { routeName: string }[]) => opened.push(routes.map(({ routeName }) => routeName).join(' ')),
  navigate: (name: string) => opened.push(name),
  navigateByName: (name: string) => opened.push(name),
}));

const sim = useSimulator();
const line = useFaultyLine(sim);
const INSTALLER = 'installer@example.com';
const COLLEAGUE = 'colleague@example.com';
const password = 'Network-2026';

const lines: string[] = [];
beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) {
    jest.spyOn(console, name).mockImplementation((...parts) => void lines.push(JSON.stringify(parts)));
  }
  await networkStore.loading;
  runWatchers();
});

const app = () => store.getState().app;
const named = (name: string) => networkStore.queryNetwork({ filter: ({ networkName }) => networkName === name })[0];
const account = (name: string) => sim.world.accounts.find((otherAccount) => otherAccount.account === name);

const until = async (done: () => unknown) => {
  while (!done()) await new Promise((resolve) => setTimeout(resolve, 20));
};

/** Runs an action's task, and returns the screens it opened and the alerts it showed. */
const outcome = async (action: { type: string }) => {
  for (const { id } of overlays.list()) overlays.close(id);
  opened.length = 0;
  store.dispatch(action);
  await until(() => !app().fetching);
  // A task pauses before it takes the next action.
  await new Promise((resolve) => setTimeout(resolve, 550));
  const told = overlays.list().map(({ entry }) => ('message' in entry ? entry.message : ''));
  return { opened: [...opened], told };
};
const signIn = (name: string, navMethod?: string) => outcome(appActions.login({ account: name, password, navMethod }));

const own = (lnid: string, more: Partial<NetworkRecord> = {}): NetworkRecord => ({
  lnid,
  networkName: lnid,
  nimboUserId: INSTALLER,
  syncNimboStatus: 'NOSYNC',
  kestroPassword: 'device-secret',
  ...more,
});

test('a refused login is reported and can be repeated; no secret reaches the log', async () => {
  expect(await outcome(appActions.login({ account: INSTALLER, password: 'not-this-one' }))).toEqual({
    opened: [],
    told: [I18n.t('account.refusedPassword')],
  });
  expect(app().nimboAuth).toBeFalsy();
  // Half an answer has no key, without which the cloud doesn't accept requests.
  line.fault = () => 'half';
  expect(await signIn(INSTALLER)).toEqual({ opened: [], told: [I18n.t('cloudCommon.noList')] });
  expect(app().nimboAuth).toBeFalsy();
  line.mend();

  expect(await signIn(INSTALLER, 'TRUENAME')).toEqual({ opened: ['HomeTabs', 'MakeSchemes', 'MSResult'], told: [] });
  expect(app()).toMatchObject({ accountList: [INSTALLER], userFlag: app().nimboAuth?.userFlag });
  expect(app().nimboAuth).not.toHaveProperty('code');

  const log = lines.join('\n');
  for (const secret of ['not-this-one', password, app().nimboAuth?.key as string]) expect(log).not.toContain(secret);
});

test('if a login expires during a push, all networks stay, hidden from other users', async () => {
  await syncNetworks();
  const [deleted] = networkStore.queryNetwork();
  const synchronised = networkStore.getNetworkCount();
  await networkStore.updateNetwork({ lnid: `${deleted?.lnid}`, syncNimboStatus: 'DELETE' });
  await networkStore.createNetwork(own('pushed'));
  await networkStore.createNetwork(own('made-on-site'));

  const { networks } = sim.world;
  jest.spyOn(networks, 'push').mockImplementationOnce((network) => {
    account(INSTALLER)?.keys.clear();
    return networks.push(network);
  });
  await syncNetworks(true);
  expect(app()).toMatchObject({ nimboAuth: null, userFlag: null });
  expect(networkStore.getNetworkCount()).toBe(synchronised + 2);

  await signIn(COLLEAGUE);
  await syncNetworks(true);
  expect(networkStore.queryNetwork({ filter: ({ nimboUserId }) => nimboUserId !== COLLEAGUE })).toEqual([]);

  // Another user is still signed in.
  await signIn(INSTALLER);
  await syncNetworks();
  expect(named('pushed')).toMatchObject({ syncNimboStatus: 'SYNCOK' });
  expect(named('made-on-site')).toMatchObject({ syncNimboStatus: 'SYNCOK', kestroPassword: 'device-secret' });
  expect(networks.some(({ lnid }) => lnid === deleted?.lnid)).toBe(false);
});

test('after an expired login, the same user finds what screens have read, but another user does not', async () => {
  const read = () => queryClient.getQueryData(['form']);
  await signIn(INSTALLER);
  queryClient.setQueryData(['form'], 'begun');
  store.dispatch(appActions.setLastNet({ lnid: 'second home' }));
  store.dispatch(appActions.keyExpire());
  await signIn(INSTALLER);
  expect(read()).toBe('begun');
  expect(app().lastNet).toEqual({ lnid: 'second home' });
  store.dispatch(appActions.keyExpire());
  await signIn(`${account(INSTALLER)?.phone}`);
  expect(read()).toBe('begun');
  store.dispatch(appActions.keyExpire());
  await signIn(COLLEAGUE);
  expect(read()).toBeUndefined();
  expect(app().lastNet).toEqual({});
});

test('a login opens the home screen at once, even if the cloud answers nothing else', async () => {
  store.dispatch(appActions.keyExpire());
  line.fault = ({ route }) => (route.includes('/login/') ? undefined : 'silent');
  const began = Date.now();
  expect(await signIn(INSTALLER)).toEqual({ opened: ['HomeTabs'], told: [] });
  expect(Date.now() - began).toBeLessThan(3000);
  line.mend();
}, 30000);

test('a late login does not close what the user has gone back to', async () => {
  const show = (...names: string[]) =>
    store.dispatch(
      navChanged({ index: names.length - 1, routes: names.map((name) => ({ routeName: name, key: name })) }),
    );
  const late = async (meanwhile: () => void, name = INSTALLER) => {
    store.dispatch(appActions.keyExpire());
    show('Login');
    line.fault = ({ route }) => (route.includes('/login/') ? async () => meanwhile() : undefined);
    return (await signIn(name)).opened;
  };
  expect(await late(() => show('Login', 'Register'))).toEqual(['HomeTabs']);
  expect(await late(() => show('HomeTabs'))).toEqual([]);
  expect(app().account).toBe(INSTALLER);

  // That form belongs to the former user.
  expect(await late(() => show('HomeTabs', 'PartnerRegister'), COLLEAGUE)).toEqual(['HomeTabs']);
  line.mend();
});

/** Records after each write what the application would find if it were killed then and started again. */
const watchStorage = () => {
  const found: { isSignedIn: boolean; networks: string }[] = [];
  const write = storage.setItem;
  const watch = jest.spyOn(storage, 'setItem').mockImplementation(async (key, text) => {
    await write(key, text);
    const texts = await entries<string, string>();
    const networks = texts.filter(([name]) => name.startsWith('networks:')).map(([, lines]) => lines);
    const login = JSON.parse(Object.fromEntries(texts)['root:app'] ?? '{}').nimboAuth;
    found.push({ isSignedIn: !!login && login !== 'null', networks: networks.join() });
  });
  return { found, end: () => watch.mockRestore() };
};

const inSight = () => networkStore.queryNetwork({ filter: isOwnedBy(getOwner()) }).map(({ lnid }) => lnid);

test('signing out keeps what is only on this phone, hidden from other users', async () => {
  await signIn(INSTALLER);
  const hearsOf = (alias: string) => [...sim.world.phones.values()].some(({ documents }) => documents.alias === alias);
  push.setAlias({ sequence: 0, alias: INSTALLER });
  await until(() => hearsOf(INSTALLER));
  await syncNetworks();
  const inCloud = sim.world.networks.find(({ tenantId }) => tenantId === app().defaultTenantId)?.lnid as string;
  await networkStore.createNetwork(own('last-minute'));
  const taken = sim.world.networks.find(({ tenantId }) => tenantId !== app().defaultTenantId)?.lnid as string;
  await networkStore.createNetwork(own(taken, { networkName: 'refused', ssidPassword: 'wifi-secret' }));
  await networkStore.createNetwork(own('of-a-colleague', { nimboUserId: COLLEAGUE }));

  line.fault = () => 'cut';
  expect(await outcome(appActions.logout())).toEqual({ opened: [], told: [I18n.t('common.noAccess')] });
  expect(app().nimboAuth?.account).toBe(INSTALLER);
  line.mend();

  const { found, end } = watchStorage();
  expect(await outcome(appActions.logout())).toEqual({ opened: ['Login'], told: [] });
  end();
  expect(found.filter(({ isSignedIn, networks }) => isSignedIn && !networks.includes(inCloud))).toEqual([]);
  expect(found.at(-1)).toMatchObject({ isSignedIn: false, networks: expect.not.stringContaining(inCloud) });
  expect(app().nimboAuth).toBeNull();
  expect(inSight()).toEqual([]);
  // In the home editions, the screens open without a login.
  configure({ edition: 'homeIntl' });
  openLogin();
  configure({ edition: 'intl' });
  expect(opened.at(-1)).toBe('HomeTabs Login');
  expect(hearsOf(INSTALLER)).toBe(false);
  expect(sim.world.networks.some(({ lnid }) => lnid === 'last-minute')).toBe(true);
  expect(JSON.stringify(sim.world.documents.syncErrors)).not.toContain('device-secret');

  await signIn(COLLEAGUE);
  expect(inSight()).toEqual(['of-a-colleague']);
  await signIn(INSTALLER);
  const secrets = { ssidPassword: 'wifi-secret', kestroPassword: 'device-secret' };
  expect(named('refused')).toMatchObject({ syncNimboStatus: 'SYNCERR', ...secrets });

  // The cloud still lists it after the user has deleted it.
  await networkStore.deleteNetwork(taken);
  await outcome(appActions.logout());
  await signIn(INSTALLER);
  await until(() => line.requests.some(({ route }) => route.includes('/syncerror')));
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(named('refused')).toBeUndefined();
}, 30000);

test('signing out deletes the reports for customers, which contain the passwords of devices', async () => {
  const path = downloadPath('Hotel.pdf', `${REPORTS_FOLDER}/7`);
  await files.writeText(path, 'device-secret');
  expect(await outcome(appActions.logout())).toEqual({ opened: ['Login'], told: [] });
  expect(await files.exists(path)).toBe(false);
}, 30000);

test('networks whose Wi-Fi passwords cannot be read stay on the phone after signing out, and the user is told', async () => {
  await signIn(INSTALLER);
  await networkStore.createNetwork(own('unreadable', { nimboUserId: undefined }));
  const isUnlocked = jest
    .spyOn(networkStore, 'isUnlocked')
    .mockImplementation(({ lnid }) => !lnid.endsWith('unreadable'));
  expect(await outcome(appActions.logout())).toEqual({ opened: ['Login'], told: [I18n.t('account.leftOnPhone')] });
  isUnlocked.mockRestore();
  expect(sim.world.networks.some(({ lnid }) => lnid === 'unreadable')).toBe(false);
  await signIn(COLLEAGUE);
  expect(inSight()).not.toContain('unreadable');
  await signIn(INSTALLER);
  expect(inSight()).toContain('unreadable');
  await networkStore.deleteNetwork('unreadable');
}, 30000);

test('a user who signs out on a full phone learns that its next start may sign him in again', async () => {
  await signIn(INSTALLER);
  const fullStorage = jest.spyOn(storage, 'setItem').mockRejectedValue(new Error('full'));
  const errors = jest.spyOn(console, 'error').mockImplementation();
  const { opened: pages, told } = await outcome(appActions.logout());
  fullStorage.mockRestore();
  errors.mockRestore();
  expect([pages, told]).toEqual([['Login'], [I18n.t('account.signOutNotStored')]]);
}, 30000);

test('signing out works even if the login has expired meanwhile', async () => {
  await signIn(INSTALLER);
  await syncNetworks();
  await networkStore.createNetwork(own('never-pushed'));
  account(INSTALLER)?.keys.clear();
  const { opened: pages, told } = await outcome(appActions.logout());
  expect([pages, told.at(-1)]).toEqual([['Login'], I18n.t('account.leftOnPhone')]);
  expect([inSight(), app().owner]).toEqual([[], null]);
  await signIn(INSTALLER);
  expect(inSight()).toContain('never-pushed');
}, 30000);

test('signing out does not wait for a synchronisation', async () => {
  await syncNetworks();
  const { lnid } = networkStore.queryNetwork({ filter: isOwnedBy(INSTALLER) })[0] as NetworkRecord;
  await networkStore.updateNetwork({ lnid, syncNimboStatus: 'DELETE' });
  line.fault = ({ method, route }) => {
    if (method === 'DELETE') return 'cut';
    return route.includes('/networks/list') ? () => commonDelay(5000) : undefined;
  };
  void syncNetworks();
  const began = Date.now();
  expect(await outcome(appActions.logout())).toEqual({ opened: ['Login'], told: [] });
  expect(Date.now() - began).toBeLessThan(4500);
  line.mend();

  await signIn(INSTALLER);
  await syncNetworks();
  expect(sim.world.networks.some((network) => network.lnid === lnid)).toBe(false);
}, 30000);

test('what the cloud says of the account is added to the login that asked, and to no other', async () => {
  await signIn(INSTALLER);
  await getUserAccountInfo();
  expect(app().nimboAuth).toMatchObject({ isActivate: true, expiredTime: 0, permitCreateGroup: true });

  const waiting = getUserActivateState();
  store.dispatch(appActions.keyExpire());
  await waiting;
  expect(app().nimboAuth).toBeNull();

  // The time to activate the account has expired while it was in use.
  await signIn(INSTALLER);
  Object.assign(account(INSTALLER) ?? {}, { activated: false });
  overlays.show({ kind: 'alert', title: 'Delete the project?', buttons: [{ text: 'No' }, { text: 'Yes' }] });
  await getUserActivateState();
  expect(app().nimboAuth).toBeNull();
  expect(opened.at(-1)).toBe('HomeTabs Login');
  expect(overlays.list()).toMatchObject([{ entry: { message: I18n.t('RegisterIntl.unActivatedEmail') } }]);
});

test('a WeChat user is kept only for the account that he signs in to', async () => {
  store.dispatch(appActions.keyExpire());
  store.dispatch(appActions.setUserInfo({ unionid: 'left-without-account' }));
  await signIn(COLLEAGUE);
  expect(app()).toMatchObject({ account: COLLEAGUE, userInfo: null });

  const login = app().nimboAuth as object;
  store.dispatch(appActions.keyExpire());
  store.dispatch(appActions.setUserInfo({ unionid: 'colleague' }));
  await outcome(appActions.wechatLogin(login));
  expect(app()).toMatchObject({ account: COLLEAGUE, userInfo: { unionid: 'colleague' } });
});

test('after a one-tap login the user has his networks, even if the reply lacks his name', async () => {
  store.dispatch(appActions.keyExpire());
  const tel = account(INSTALLER)?.phone;
  const tap = () => outcome(appActions.oneKeyLogin({ appName: 'app', token: `token-${tel}`, navMethod: '' }));
  const nameless = async (answer?: Fault) => {
    line.fault = ({ route }) => (route.includes('/login/onekey') ? { ...reply, account: undefined } : answer);
    return (await tap()).opened;
  };
  const reply = await nimboPost('/login/onekey', { token: `token-${tel}` });
  expect(reply.key).toBeTruthy();
  await kvStorage.save('accountNames', {});
  await networkStore.createNetwork(own('of-the-nameless', { nimboUserId: undefined }));
  expect(await nameless({ code: 0 })).toEqual(['HomeTabs']);
  expect(app().accountList).not.toContain(app().userFlag);
  expect(inSight()).toContain('of-the-nameless');
  store.dispatch(appActions.keyExpire());
  expect(await nameless()).toEqual(['HomeTabs']);
  expect(inSight()).toContain('of-the-nameless');
  expect(app()).toMatchObject({ owner: tel, nimboAuth: { account: tel } });
  store.dispatch(appActions.keyExpire());
  expect(await nameless('cut')).toEqual(['HomeTabs']);
  expect(app().owner).toBe(tel);
  line.mend();
});

test('a login that an earlier version has stored without the account’s name gets it', async () => {
  const { account: name, ...login } = app().nimboAuth as NimboAuth;
  store.dispatch({ type: RESTORE, slices: { app: { ...app(), nimboAuth: login } } } as never);
  await until(() => app().nimboAuth?.account);
  expect(app().nimboAuth?.account).toBe(name);
});

test('an answer from WeChat counts only if the user still waits for it', async () => {
  store.dispatch(appActions.keyExpire());
  store.dispatch(appActions.setUserInfo(null));
  opened.length = 0;
  jest.spyOn(wechat, 'sendAuthRequest').mockResolvedValue({ errCode: 0, errStr: '', code: 'somebody-new' });
  const ask = (isWaiting: boolean) =>
    logInWithWechat(
      true,
      () => {},
      () => isWaiting,
    );
  await ask(false);
  expect([app().userInfo, opened]).toEqual([null, []]);
  await ask(true);
  expect([app().userInfo, opened]).toEqual([expect.anything(), ['CompleteAccount']]);
});

test('a user who signs in with WeChat to see prices returns to his quote', async () => {
  const { openid } = app().userInfo as { openid: string };
  sim.world.documents.chats = [{ user: openid, accountId: account(INSTALLER)?.id, name: INSTALLER }];
  opened.length = 0;
  await logInWithWechat(
    true,
    () => {},
    () => true,
    'TRUENAME',
  );
  await until(() => opened.length > 2);
  expect(opened).toEqual(['HomeTabs', 'MakeSchemes', 'MSResult']);
});

const codeFor = (to: string) => sim.world.letters.findLast((letter) => letter.to === to)?.code ?? '';

test('a new password allows one login at one tap, and is in no route', async () => {
  store.dispatch(appActions.keyExpire());
  const email = 'new@example.com';
  const form = { nimboRegisterData: { email, password: 'first-1' } as MailForm };
  expect(await outcome(appActions.register(form))).toEqual({ opened: ['RegisterSucceed'], told: [] });
  expect(app()).toMatchObject({ regMsg: 'success', nimboAuth: null });
  expect(app().accountList?.[0]).toBe(email);
  expect(await outcome(appActions.register(form))).toEqual({ opened: [], told: [I18n.t('account.refusedTaken')] });
  expect(await outcome(appActions.login(freshCredentials.read()))).toEqual({ opened: ['HomeTabs'], told: [] });

  configure({ edition: 'default' });
  const tel = '19900000002';
  await outcome(appActions.sendResetPwdSms('19999999999'));
  expect(app().smsMsg).toBe('failed');
  await outcome(appActions.sendResetPwdSms(tel));
  expect(app().smsMsg).toBe('success');
  const reset = { tel, password: 'second-2', captcha: 'wrong' };
  expect(await outcome(appActions.resetPwd(reset))).toEqual({ opened: [], told: [I18n.t('account.refusedCode')] });
  const right = { ...reset, captcha: codeFor(tel) };
  const binding = { routeName: 'ResetPwd', key: 'form', params: { isBinding: true } };
  store.dispatch(navChanged({ index: 0, routes: [binding] }));
  expect(await outcome(appActions.resetPwd(right))).toEqual({ opened: ['ResetPwdSucceed'], told: [] });
  expect(freshCredentials.read()).toEqual({ account: tel, password: 'second-2', isBinding: true });
  configure({ edition: 'intl' });
});

test('what the cloud has done counts, even if its answer was lost', async () => {
  store.dispatch(appActions.keyExpire());
  const lose = (lost: string, alsoCut = 'nothing') => {
    line.fault = ({ route }) => (route.includes(lost) ? 'lost' : route.includes(alsoCut) ? 'cut' : undefined);
  };
  await nimboPost('/ssoPass/checkcode', { account: COLLEAGUE });
  const reset = appActions.resetPwd({ account: COLLEAGUE, password: 'fourth-4', captcha: codeFor(COLLEAGUE) });
  // A busy cloud may still carry it out.
  line.fault = ({ route }) => (route.includes('/password/forgotten') ? 'cut' : undefined);
  expect(await outcome(reset)).toEqual({ opened: [], told: [I18n.t('account.outcomeUnknown')] });
  lose('/password/forgotten', '/login/');
  expect(await outcome(reset)).toEqual({ opened: [], told: [I18n.t('account.outcomeUnknown')] });
  line.mend();
  expect(await outcome(appActions.login({ account: COLLEAGUE, password: 'fourth-4' }))).toEqual({
    opened: ['HomeTabs'],
    told: [],
  });

  configure({ edition: 'default' });
  const tel = '13800138000';
  await outcome(appActions.sendRegisterSms(tel));
  const page = (routeName: string) => store.dispatch(navChanged({ index: 0, routes: [{ routeName, key: routeName }] }));
  page('Register');
  line.fault = ({ route }) => {
    if (!route.includes('/register/phone')) return undefined;
    page('Login');
    return 'lost';
  };
  const form = { tel, password: 'fifth-5', captcha: codeFor(tel) };
  expect(await outcome(appActions.register(form))).toEqual({ opened: ['HomeTabs'], told: [] });
  expect(app().nimboAuth?.account).toBe(tel);
  line.mend();
  configure({ edition: 'intl' });
});

test('a signed-in user who sets a new password stays signed in, and keeps his networks', async () => {
  const owner = 'owner@example.com';
  const otherName = account(owner)?.phone;
  await signIn(`${otherName}`);
  await syncNetworks();
  const before = inSight();
  await nimboPost('/ssoPass/checkcode', { account: owner });
  const form = { account: owner, password: 'third-3', captcha: codeFor(owner) };
  expect((await outcome(appActions.resetPwd(form))).opened).toEqual([]);
  expect(inSight()).toEqual(before);
  await getUserAccountInfo();
  expect(app().nimboAuth).toMatchObject({ account: otherName, permitCreateGroup: true });
});

test('a screen that was reading when the login ended reads again', async () => {
  const answers = [new Promise(() => {}), 'signed out'];
  const screen = new QueryObserver(queryClient, { queryKey: ['devices'], queryFn: () => answers.shift() });
  const leave = screen.subscribe(() => {});
  store.dispatch(appActions.keyExpire());
  await until(() => screen.getCurrentResult().data === 'signed out');
  leave();
});

test('one help video floats at a time', () => {
  const toggle = (showHelpVedioFloatWindow: boolean) =>
    store.dispatch(
      appActions.toggleHelpVedioFloatWindow({ showHelpVedioFloatWindow, vedioUrl: 'https://example.com' }),
    );
  for (const { id } of overlays.list()) overlays.close(id);
  toggle(false);
  toggle(true);
  const [first] = overlays.list();
  toggle(true);
  expect(overlays.list()).toHaveLength(1);
  expect(overlays.list()[0]).not.toBe(first);
  toggle(false);
  expect(overlays.list()).toHaveLength(0);
});
