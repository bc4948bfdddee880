/*
 * Takes the cloud functions for accounts, chat logins, agreements, schemes, topology and sharing
 * through whole tasks against a simulated cloud. Before each test the first simulated account is
 * signed in, both in the simulator and in the store from which the requests take their login. The
 * tests then call the functions as the app does, and check the answers, the store or the simulated
 * world itself. Codes sent to a phone are read from the simulator's letters.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useSimulator } from '#/testing/simulator';
import type { Network } from '../../../simulator/world';
import {
  bindPhoneToAccount,
  checkAccount,
  getAccountInfo,
  getVerifyCodeForBindPhone,
  sendCodeLoinMsg,
  upDataeAccountInfo,
} from './accountInfo';
import { assignUserAgreement, getUserAgreementContent, getUserAgreementStatus, getUserXy } from './agreements';
import { canAddVlanDhcp } from './gateway';
import { getShareNetworkList, sendNetToOther } from './networkSharing';
import { getEdgeSwitch, getGwPortStatus } from './sceneProbe';
import { getSchemeCenter } from './schemes';
import { delScheme, getSchemeList, wechatLogin } from './spare';
import { withTenant } from './tenants';
import { getRealTopoDataCloud, type TopoNode } from './topology';
import { wechatBind, wechatFirstlogin, wechatLoginBind, wechatRegister, wechatUnbind } from './wechat';

const sim = useSimulator();
/**
 * Takes the newest letter to this number, because an earlier code may have been sent to it too.
 * Without a letter the code is empty.
 */
const letterTo = (phone: string) => sim.world.letters.findLast(({ to }) => to === phone)?.code ?? '';
/**
 * Searches the world anew at each call, so a test that calls it again after a change sees the
 * current record.
 */
const network = (name: string) =>
  sim.world.networks.find((otherNetwork) => otherNetwork.name.startsWith(name)) as Network;
const PASSWORD = 'Network-2026';

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  jest.spyOn(console, 'debug').mockImplementation(() => {});
});
beforeEach(() => {
  const [installer] = sim.world.accounts;
  // The key must be the same here and in the store, or the simulator would not know the login that
  // the requests carry.
  installer?.keys.set('login', Number.POSITIVE_INFINITY);
  store.dispatch(appActions.setNimboAuth({ account: installer?.account, userFlag: `u${installer?.id}`, key: 'login' }));
});

test('a chat user is bound to an account, signs in, and is unbound again', async () => {
  // Code 6017 means that the chat user has no account yet. The answer still brings `userInfo`,
  // which the binding below needs.
  const { code, userInfo = {} } = await wechatFirstlogin('alex', 'app');
  expect(code).toBe(6017);
  expect(await wechatLoginBind(userInfo, 'app', 'installer@example.com', 'wrong')).toMatchObject({ success: false });
  expect(await wechatLoginBind(userInfo, 'app', 'installer@example.com', PASSWORD)).toMatchObject({ success: true });
  const { success, account, key } = await wechatFirstlogin('alex', 'app');
  expect({ success, account, key }).toEqual({
    success: true,
    account: 'installer@example.com',
    key: expect.stringMatching(/./),
  });
  // Unbinding names no user: it works on the account that is signed in. The same goes for
  // `wechatBind` below, which therefore needs no password, unlike `wechatLoginBind`.
  expect(await wechatUnbind()).toMatchObject({ success: true });
  expect(await wechatLogin(userInfo, 'app')).toMatchObject({ success: false, code: 6017 });
  expect(await wechatBind('alex', 'app')).toMatchObject({ success: true });
  expect(await wechatLogin(userInfo, 'app')).toMatchObject({ success: true });
});

test('a phone number is registered with the code that was sent to it', async () => {
  const phone = '19900000777';
  // The blanks around the number are deliberate: `checkAccount` trims them before it builds the
  // query.
  expect(await checkAccount(` ${phone} `)).toMatchObject({ success: true });
  expect(await sendCodeLoinMsg(phone)).toMatchObject({ success: true });
  const register = (code: string) => wechatRegister({ openid: 'kim' }, 'app', phone, PASSWORD, code);
  // A wrong code must fail without using up the one that was sent, since the next line registers
  // with that.
  expect(await register('0')).toMatchObject({ success: false });
  expect(await register(letterTo(phone))).toMatchObject({ success: true, account: phone });
  expect(await checkAccount(phone)).toMatchObject({ success: false, code: 1021 });
});

test('the account keeps what its user changes', async () => {
  // The "&" checks that a name with a character that is special in queries comes back unchanged.
  await upDataeAccountInfo({ userName: 'Ann & Co' });
  await getVerifyCodeForBindPhone('19900000888');
  expect(await bindPhoneToAccount('19900000888', '0')).toMatchObject({ success: false });
  expect(await bindPhoneToAccount('19900000888', letterTo('19900000888'))).toMatchObject({ success: true });
  expect(await getAccountInfo()).toMatchObject({ success: true, userName: 'Ann & Co', phone: '19900000888' });
});

test('the user agreement is read and accepted', async () => {
  expect(await getUserXy()).toMatchObject({ success: true, yinsizhengce: expect.stringContaining('Privacy') });
  const { data } = await getUserAgreementContent();
  // Declines first, so that the later `true` must come from the second call and not from the state
  // at the start. Both calls name the version that was just read.
  await assignUserAgreement(false, data?.version ?? '');
  expect(await getUserAgreementStatus()).toMatchObject({ data: { agree: false } });
  await assignUserAgreement(true, data?.version ?? '');
  expect(await getUserAgreementStatus()).toMatchObject({ data: { agree: true } });
});

test('saved schemes are listed and deleted', async () => {
  const before = await getSchemeList(1);
  expect(await delScheme(before.data?.[0]?.schemeId ?? '')).toMatchObject({ success: true });
  // Compares with the count from before, so the test doesn't depend on how many schemes the
  // simulator starts with: 3 would have to become 2.
  expect(await getSchemeList(1)).toMatchObject({ success: true, totalCount: (before.totalCount ?? 0) - 1 });
  // The result is ignored here because the function also puts the scheme centre into the store,
  // where the next line looks for it.
  await getSchemeCenter();
  expect(store.getState().app.schemeCenter).toMatchObject({ title: expect.any(String) });
});

test('the cloud shows how a network is cabled', async () => {
  const { groupId, lnid, tenantId } = network('Harbor');
  await withTenant({ tenantId }, async () => {});
  // Counts a node and everything below it: a gateway with two switches that have no children gives
  // 1 + 1 + 1 = 3.
  const count = (node: TopoNode): number => 1 + (node.children ?? []).reduce((sum, child) => sum + count(child), 0);
  const { data } = await getRealTopoDataCloud(groupId);
  const devices = sim.world.devices.filter(({ networkId }) => networkId === lnid);
  // The tree has one node more than the network has devices, so 4 devices must give 5 nodes.
  expect(count(data as TopoNode)).toBe(1 + devices.length);
  const gateway = devices.find(({ productType }) => productType === 'VUX')?.serialNumber ?? '';
  const { data: ports } = await getGwPortStatus(gateway);
  expect(ports).toMatchObject({ data: expect.arrayContaining([expect.objectContaining({ type: 'WAN', port: '1' })]) });
  expect((await getEdgeSwitch(groupId)).data?.data).not.toHaveLength(0);
  // The VLAN of a business and the default VLAN may be used, but not the VLAN of an Internet line.
  expect(await canAddVlanDhcp(groupId, ['20', '1'])).toMatchObject({ code: 0 });
  const line = sim.world.devices.find(({ serialNumber }) => serialNumber === gateway)?.documents.network?.wan?.[0];
  // Changes the gateway's first Internet line directly in the simulated world, so that VLAN 35 is
  // taken when the next check runs.
  Object.assign(line, { vlanid: '35' });
  expect(await canAddVlanDhcp(groupId, ['35'])).toMatchObject({ success: false });
  delete line.vlanid;
});

test('a network that was handed over stays shared with its former owner and with the users he shared it with', async () => {
  // `tenantId` keeps the value from before the handover, while `shares` is the network's own
  // array, so the push below changes the simulated world.
  const { groupId, tenantId, shares } = network('Harbor');
  const colleague = { accountId: 1004, privilege: 'READ' as const, shareCode: '', since: 0 };
  shares.push(colleague);
  await withTenant({ tenantId }, async () => {});
  expect(await sendNetToOther({ groupId, account: 'nobody' })).toMatchObject({ success: false });
  expect(await sendNetToOther({ groupId, account: 'owner@example.com' })).toMatchObject({ success: true });
  expect(network('Harbor').tenantId).not.toBe(tenantId);
  const { groups } = await getShareNetworkList();
  expect(groups?.map((group) => group.groupId)).toContain(groupId);
  // `toContain` compares by identity, so the handover must keep this very entry, not an equal
  // copy.
  expect(network('Harbor').shares).toContain(colleague);
});
