import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import * as deviceLogin from '#/services/device/login';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { useSimulator } from '#/testing/simulator';
import type { Device, Network } from '../../../simulator/world';
import { webcliSendCommand } from './commandRelay';
import { fetchOvraappDeviceList } from './devices';
import { isKivSupport, isMasterSupportFromNimbo } from './findDeviceSupport';
import { gethomeData, getIntegralNums } from './homeContent';
import { fetchNetworkKvFromNimbo, getNetScore2, updateNetworkKvFromNimbo } from './networkSettings';
import { startOffDevTestFromNimbo, startOffDevTestReceiveFromNimbo } from './offlineDiagnosis';
import { pageTunnel } from './pageTunnel';
import { getDiagnosisInfoNums, getUnreadMsgCenterNums, isWebTunnelAliable } from './spare';
import { callInTenant, getDefaultTenantId, withTenant } from './tenants';
import { triggerTopoInfo } from './topologyRefresh';
import { createTunnelService, destroyTunnel, type Tunnel } from './tunnels';
import {
  createMasterDeviceWebTunnel,
  getNetworkMasters,
  keepSelfLogin,
  openHttpsTunnel,
  storedTunnels,
  type TunnelResult,
} from './webTunnels';

const SPEED = 100;
jest.mock('#/core/helpers/time', () => {
  const time = jest.requireActual('#/core/helpers/time');
  return { ...time, commonDelay: (ms: number) => time.commonDelay(ms / SPEED) };
});

const sim = useSimulator({ speed: SPEED });
const of = ({ lnid, groupId, tenantId }: Network) => ({ lnid, nimboGroupId: groupId, tenantId });
const network = (name: string) =>
  sim.world.networks.find((otherNetwork) => otherNetwork.name.startsWith(name)) as Network;

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  jest.spyOn(console, 'debug').mockImplementation(() => {});
  const [installer] = sim.world.accounts;
  installer?.keys.set('login', Number.POSITIVE_INFINITY);
  store.dispatch(appActions.setNimboAuth({ account: installer?.account, userFlag: `u${installer?.id}`, key: 'login' }));
});

test('a network without a tenant gets the default tenant', async () => {
  const { lnid, nimboGroupId } = of(network('Harbor'));
  const record: { lnid: string; nimboGroupId: number; tenantId?: number | null } = {
    lnid,
    nimboGroupId,
    tenantId: null,
  };
  expect(await callInTenant(record, () => getNetScore2(record))).toMatchObject({ success: true });
  expect(record.tenantId).toBe(network('Harbor').tenantId);
  expect(store.getState().app.defaultTenantId).toBe(record.tenantId);
});

describe('operations in several tenants', () => {
  const ownNetwork = () => of(network('Harbor'));
  const otherNetwork = () =>
    of(sim.world.networks.find(({ tenantId }) => tenantId !== ownNetwork().tenantId) as Network);
  const read = (cloudNetwork: ReturnType<typeof ownNetwork>) =>
    callInTenant(cloudNetwork, () => fetchNetworkKvFromNimbo(cloudNetwork));
  afterEach(() => withTenant(ownNetwork(), async () => {}));

  test('do not disturb each other, and many short ones do not block the others', async () => {
    // The cloud gives some ids as texts.
    const asText = { ...ownNetwork(), tenantId: `${ownNetwork().tenantId}` as unknown as number };
    const results = await Promise.all([ownNetwork(), otherNetwork(), asText, ownNetwork(), otherNetwork()].map(read));
    expect(results.map(({ success }) => success)).toEqual([true, true, true, true, true]);
    await expect(withTenant(ownNetwork(), () => Promise.reject(new Error('broke off')))).rejects.toThrow('broke off');

    let isServed = false;
    const chain = async () => {
      let links = 0;
      for (; links < 50 && !isServed; links++) await read(ownNetwork());
      return links;
    };
    const chains = [chain(), chain()];
    await read(otherNetwork());
    isServed = true;
    expect(Math.max(...(await Promise.all(chains)))).toBeLessThan(5);
  });

  test('wait for a request that would do harm in another tenant', async () => {
    let end = () => {};
    const long = withTenant(ownNetwork(), () => new Promise<void>((resolve) => (end = resolve)), { anew: true });
    const ask = jest.fn();
    const late = withTenant(otherNetwork(), ask);
    await new Promise((resolve) => setTimeout(resolve, 3500));
    expect(ask).not.toHaveBeenCalled();
    end();
    await Promise.all([long, late]);
    expect(ask).toHaveBeenCalled();
  });

  test('do not wait for a long answer, nor for a tunnel that is being opened', async () => {
    let end = () => {};
    const long = withTenant(ownNetwork(), () => new Promise<void>((resolve) => (end = resolve)));
    const began = Date.now();
    expect(await read(otherNetwork())).toMatchObject({ success: true });
    expect(Date.now() - began).toBeLessThan(5000);
    end();
    await long;

    const { serialNumber = '' } = sim.world.devices.find(({ networkId }) => networkId === ownNetwork().lnid) ?? {};
    const opening = openHttpsTunnel(serialNumber, { stop: false }, ownNetwork());
    let isOpen = false;
    void opening.then(() => {
      isOpen = true;
    });
    while (!isOpen) expect(await read(otherNetwork())).toMatchObject({ success: true });
    const { code, data } = await opening;
    expect(code).toBe(true);
    await withTenant(ownNetwork(), () => destroyTunnel(data?.tunnelId ?? ''));
  });
});

test('what the cloud keeps for a network is read back', async () => {
  const harbor = of(network('Harbor'));
  const list = [{ key: 'note', value: `a & b #1 "c"` }];
  expect(await updateNetworkKvFromNimbo(harbor, { groupId: harbor.nimboGroupId, list })).toMatchObject({
    success: true,
  });
  expect(await fetchNetworkKvFromNimbo(harbor, { key: 'note' })).toMatchObject({ success: true, list });
});

test('the home page gets its content and its counts, but late answers are not shown to the next user', async () => {
  const read = () => Promise.all([gethomeData(), getUnreadMsgCenterNums(), getIntegralNums(), getDiagnosisInfoNums()]);
  await read();
  expect(store.getState().app).toMatchObject({
    homeData: { banners: expect.any(Array) },
    unreadMsgNumber: expect.any(Number),
    personIntegral: 120,
    diagnosisInfoNums: expect.any(Number),
  });

  const { nimboAuth } = store.getState().app;
  const late = read();
  store.dispatch(appActions.clearAccount());
  await late;
  expect(store.getState().app).toMatchObject({ unreadMsgNumber: '', personIntegral: 0, diagnosisInfoNums: 0 });
  store.dispatch(appActions.setNimboAuth(nimboAuth as NimboAuth));
});

test('the domestic edition has the same default tenant', async () => {
  configure({ edition: 'default' });
  expect(await getDefaultTenantId()).toBe(network('Harbor').tenantId);
  configure({ edition: 'intl' });
});

test('the search for offline devices runs on the main devices', async () => {
  const harbor = of(network('Harbor'));
  const { deviceList = [] } = await fetchOvraappDeviceList(harbor, { page: 1, perPage: 100 });
  expect(deviceList.length).toBe(29);
  expect(await isMasterSupportFromNimbo(harbor, deviceList)).toMatchObject({ errorMsg: { success: true, msg: '' } });
  expect(await isKivSupport(deviceList[0], deviceList, false)).toMatchObject({ isSupport: { success: true } });

  const { onlineDeviceList = [] } = await getNetworkMasters(harbor);
  const masters = onlineDeviceList.map(({ serialNumber }) => serialNumber);
  const { errorMsg, webcliTimeout = 0 } = await startOffDevTestFromNimbo(masters);
  expect(errorMsg).toEqual({ code: 0, msg: '', success: true });
  let result = await startOffDevTestReceiveFromNimbo(masters, webcliTimeout);
  while (result.errorMsg?.code === 1) result = await startOffDevTestReceiveFromNimbo(masters, webcliTimeout);
  expect(result).toMatchObject({ errorMsg: { success: true }, dataList: { diag_info: expect.any(Array) } });

  expect(await webcliSendCommand(masters, ['dev_sta get -m sysinfo'])).toMatchObject([{ status: 'FINISH' }]);
});

test('a topology is collected until it is fresh', async () => {
  const answers: boolean[] = [];
  await triggerTopoInfo(of(network('Harbor')), (isFresh) => answers.push(isFresh));
  // A screen that has closed is not called back.
  await triggerTopoInfo(of(network('Harbor')), (isFresh) => answers.push(isFresh), { stop: true });
  expect(answers).toEqual([true]);
});

test('web tunnels are opened once, used again, and closed for the next network', async () => {
  const harbor = of(network('Harbor'));
  expect(await isWebTunnelAliable(harbor)).toMatchObject({ code: -1 });
  const opened = await createMasterDeviceWebTunnel(harbor);
  expect(opened).toMatchObject({ code: 0, deviceTunnelInfo: { nimboGroupId: harbor.nimboGroupId } });
  const [entry] = opened.deviceTunnelInfo?.webTunnel ?? [];
  expect(entry?.tunnelInfo?.kestroSid).toBeTruthy();

  const tunnels = sim.world.tunnels.length;
  expect(await createMasterDeviceWebTunnel(harbor, entry?.serialNumber)).toMatchObject({ code: 0 });
  expect(sim.world.tunnels.length).toBe(tunnels);

  const maple = of(network('Maple'));
  expect(await createMasterDeviceWebTunnel(maple)).toMatchObject({ code: 0 });
  expect(sim.world.tunnels.filter(({ closed }) => !closed)).toHaveLength(1);

  // A user who signs out while the tunnels are checked leaves none behind.
  const check = isWebTunnelAliable(maple);
  store.dispatch(appActions.delWebTunnel());
  expect(await check).toMatchObject({ code: -1 });
  expect(store.getState().app.webTunnel).toEqual({});
});

/** Returns the main device's serial number as the cloud lists it, and the simulated device. */
const mainDevice = async (cloudNetwork: ReturnType<typeof of>) => {
  const { onlineDeviceList: [master] = [] } = await getNetworkMasters(cloudNetwork);
  const sn = master?.serialNumber ?? '';
  return { sn, device: sim.world.devices.find(({ serialNumber }) => serialNumber === sn) as Device };
};

test('a closed tunnel is not used again: its port may lead into another network', async () => {
  const [maple, harbor] = [of(network('Maple')), of(network('Harbor'))];
  const office = await mainDevice(maple);
  const hotel = await mainDevice(harbor);
  await createMasterDeviceWebTunnel(maple, office.sn);
  const mine = sim.world.tunnels.find(({ sn, closed }) => sn === office.sn && !closed);
  if (mine) mine.closed = true;
  const { data: theirs } = await openHttpsTunnel(hotel.sn, { stop: false }, harbor);
  expect(theirs?.port).toBe(mine?.port);

  const { deviceTunnelInfo } = await createMasterDeviceWebTunnel(maple, office.sn);
  const { weburl, kestroSid } = deviceTunnelInfo?.webTunnel[0]?.tunnelInfo ?? {};
  expect(await kestroSysinfoUrl(weburl, kestroSid)).toMatchObject({ serial_num: office.sn });
});

test('a stored password that the device refuses is sent once, then the user has to log in', async () => {
  const maple = of(network('Maple'));
  const { sn, device } = await mainDevice(maple);
  Object.assign(device.documents, { cloudPassword: 'an old one' });
  const opened = (kestroSid: string) => ({
    code: 0,
    deviceTunnelInfo: { webTunnel: [{ tunnelInfo: { kestroSid, needSelfLogin: !kestroSid } }] },
  });
  for (let visit = 0; visit < 2; visit++) {
    expect(await createMasterDeviceWebTunnel(maple, sn)).toMatchObject({
      code: -1,
      msg: expect.stringContaining('password'),
    });
    expect(await createMasterDeviceWebTunnel(maple, sn, true)).toMatchObject(opened(''));
  }
  expect(device.failedLogins).toBe(1);

  keepSelfLogin(maple, sn, 'by hand', device.password);
  expect(await createMasterDeviceWebTunnel(maple, sn)).toMatchObject(opened(expect.stringMatching(/./) as never));
  expect(device.failedLogins).toBe(0);

  // The refused password is due again after some minutes, but the user's own still works.
  const [current, moment] = [Date.now, sim.world.clock.now()];
  const later = jest.spyOn(Date, 'now').mockImplementation(() => current() + 6 * 60000);
  sim.world.clock.moveTo(moment);
  expect(await createMasterDeviceWebTunnel(maple, sn, true)).toMatchObject(opened(expect.stringMatching(/./) as never));
  expect(device.failedLogins).toBe(0);
  later.mockRestore();
  sim.world.clock.moveTo(moment);
});

describe('two visits at the same time', () => {
  const until = async (isTrue: () => boolean) => {
    while (!isTrue()) await new Promise((resolve) => setTimeout(resolve, 1));
  };
  /**
   * Opens a device's web page with `visit`, and returns as soon as the visit logs in to the device. The login waits
   * until the test calls `accept`; `end` is the visit's result.
   */
  const untilLogin = async (visit: () => Promise<TunnelResult>) => {
    let accept = () => {};
    const login = new Promise<string>((resolve) => {
      accept = () => resolve('accepted');
    });
    let hasLoginBegun = false;
    jest.spyOn(deviceLogin, 'kestroLoginDev').mockImplementationOnce(() => {
      hasLoginBegun = true;
      return login;
    });
    const end = visit();
    await until(() => hasLoginBegun);
    return { accept, end };
  };
  const settled = () => new Promise((resolve) => setTimeout(resolve, 100));
  /** Which of the visit's tunnels are open in the cloud. */
  const areOpen = ({ deviceTunnelInfo }: TunnelResult) =>
    deviceTunnelInfo?.webTunnel.map(({ tunnelInfo }) =>
      sim.world.tunnels.some(({ id, closed }) => `${id}` === tunnelInfo?.tunnelId && !closed),
    );

  test('a tool uses the tunnel that the page of the network is still opening', async () => {
    const maple = of(network('Maple'));
    const { sn, device } = await mainDevice(maple);
    Object.assign(device.documents, { cloudPassword: undefined });
    store.dispatch(appActions.delWebTunnel());
    const tunnelCount = sim.world.tunnels.length;
    const results = await Promise.all([createMasterDeviceWebTunnel(maple), createMasterDeviceWebTunnel(maple, sn)]);
    expect(results.map(({ code }) => code)).toEqual([0, 0]);
    expect(results.map(areOpen)).toEqual([[true], [true]]);
    expect(sim.world.tunnels).toHaveLength(tunnelCount + 1);
  });

  test('a late visit to the previous network leaves the tunnels of the present one open', async () => {
    const [maple, harbor] = [of(network('Maple')), of(network('Harbor'))];
    const [office, hotel] = [await mainDevice(maple), await mainDevice(harbor)];
    await createMasterDeviceWebTunnel(maple, office.sn);
    for (const isLast of [true, false]) {
      const previous = await untilLogin(() => createMasterDeviceWebTunnel(harbor, hotel.sn));
      const current = await untilLogin(() => createMasterDeviceWebTunnel(maple, office.sn));
      for (const visit of isLast ? [current, previous] : [previous, current]) {
        visit.accept();
        await visit.end;
      }
      await settled();
      expect(await previous.end).toMatchObject({ code: -1, msg: expect.stringMatching(/./) });
      expect(areOpen(await current.end)).toEqual([true]);
      expect(storedTunnels()?.nimboGroupId).toBe(maple.nimboGroupId);
    }
  });
});

test('a tunnel is closed if it leads nowhere or its screen has closed', async () => {
  const harbor = of(network('Harbor'));
  const { sn } = await mainDevice(harbor);
  const before = sim.world.tunnels.length;
  const areClosed = async (count: number) => {
    const opened = () => sim.world.tunnels.slice(before);
    for (let tries = 0; tries < 100 && opened().some(({ closed }) => !closed); tries++) {
      await new Promise((resolve) => setTimeout(resolve, 20));
    }
    expect(opened().map(({ closed }) => closed)).toEqual(Array(count).fill(true));
  };
  const to = (address: string) => createTunnelService(sn, address, 'HTTPS', 443, 1, 60000, harbor);
  expect(await to('10.9.9.9')).toMatchObject({ code: 1000 });
  await areClosed(1);

  const page = pageTunnel(harbor);
  const open = () => page.open(async (stopFlag) => (await openHttpsTunnel(sn, stopFlag, harbor)).data as Tunnel);
  const late = open();
  page.close();
  expect(await late).toBeUndefined();
  await areClosed(2);
  expect(await open()).toMatchObject({ url: expect.stringContaining('http') });
  page.close();
  await areClosed(3);
});
