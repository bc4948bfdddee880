import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { useSimulator } from '#/testing/simulator';
import type { Device, Network } from '../../../simulator/world';
import * as cloudCall from './cloudCall';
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
import { createMasterDeviceWebTunnel, getNetworkMasters, keepSelfLogin, openHttpsTunnel } from './webTunnels';

const SPEED = 100;
jest.mock('#/core/helpers/time', () => {
  const time = jest.requireActual('#/core/helpers/time');
  return { ...time, commonDelay: (ms: number) => time.commonDelay(ms / SPEED) };
});

const sim = useSimulator({ speed: SPEED });
const of = ({ lnid, groupId, tenantId }: Network) => ({ lnid, nimboGroupId: groupId, tenantId });
const network = (name: string) => sim.world.networks.find((one) => one.name.startsWith(name)) as Network;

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
  const own = () => of(network('Harbor'));
  const other = () => of(sim.world.networks.find(({ tenantId }) => tenantId !== own().tenantId) as Network);
  const read = (one: ReturnType<typeof own>) => callInTenant(one, () => fetchNetworkKvFromNimbo(one));
  afterEach(() => withTenant(own(), async () => {}));

  test('do not disturb each other, and many short ones do not block the others', async () => {
    // The cloud gives some ids as texts.
    const asText = { ...own(), tenantId: `${own().tenantId}` as unknown as number };
    const results = await Promise.all([own(), other(), asText, own(), other()].map(read));
    expect(results.map(({ success }) => success)).toEqual([true, true, true, true, true]);
    await expect(withTenant(own(), () => Promise.reject(new Error('broke off')))).rejects.toThrow('broke off');

    let isServed = false;
    const chain = async () => {
      let links = 0;
      for (; links < 50 && !isServed; links++) await read(own());
      return links;
    };
    const chains = [chain(), chain()];
    await read(other());
    isServed = true;
    expect(Math.max(...(await Promise.all(chains)))).toBeLessThan(5);
  });

  test('wait for each other up to a time limit, and are dropped when their screen closes', async () => {
    let end = () => {};
    let long = Promise.resolve();
    // Switches to the tenant before time runs faster, because a request would time out at once.
    await new Promise<void>((begin) => {
      const untilEnd = () =>
        new Promise<void>((resolve) => {
          end = resolve;
          begin();
        });
      long = withTenant(own(), untilEnd, { anew: true });
    });
    const ask = jest.fn();
    const wait = globalThis.setTimeout;
    const hurry = jest
      .spyOn(globalThis, 'setTimeout')
      .mockImplementation(((run: () => void, ms = 0) => wait(run, ms / 1000)) as typeof setTimeout);
    await expect(withTenant(other(), ask)).rejects.toThrow(I18n.t('cloudCommon.tenantBusy'));
    hurry.mockRestore();
    const stopFlag = { stop: false };
    const late = withTenant(other(), ask, { stopFlag });
    stopFlag.stop = true;
    end();
    await expect(late).rejects.toThrow();
    await long;
    expect(ask).not.toHaveBeenCalled();
  });

  test('do not rely on a switch that was cancelled before it was answered', async () => {
    const [ask, stopFlag] = [jest.fn(), { stop: false }];
    let answer = () => {};
    jest
      .spyOn(cloudCall, 'demand')
      .mockImplementationOnce(() => new Promise<never>((resolve) => (answer = resolve as never)));
    const calledOff = withTenant(other(), ask, { stopFlag });
    await Promise.resolve();
    stopFlag.stop = true;
    expect(await read(other())).toMatchObject({ success: true });
    answer();
    await expect(calledOff).rejects.toThrow();
    expect(ask).not.toHaveBeenCalled();
  });

  test('do not wait for a long answer, nor for a tunnel that is being opened', async () => {
    let end = () => {};
    const long = withTenant(own(), () => new Promise<void>((resolve) => (end = resolve)));
    const began = Date.now();
    expect(await read(other())).toMatchObject({ success: true });
    expect(Date.now() - began).toBeLessThan(5000);
    end();
    await long;

    const { serialNumber = '' } = sim.world.devices.find(({ networkId }) => networkId === own().lnid) ?? {};
    const opening = openHttpsTunnel(serialNumber, { stop: false }, own());
    let isOpen = false;
    void opening.then(() => {
      isOpen = true;
    });
    while (!isOpen) expect(await read(other())).toMatchObject({ success: true });
    const { code, data } = await opening;
    expect(code).toBe(true);
    await withTenant(own(), () => destroyTunnel(data?.tunnelId ?? ''));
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
  store.dispatch(appActions.setNimboAuth(nimboAuth));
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
  let found = await startOffDevTestReceiveFromNimbo(masters, webcliTimeout);
  while (found.errorMsg?.code === 1) found = await startOffDevTestReceiveFromNimbo(masters, webcliTimeout);
  expect(found).toMatchObject({ errorMsg: { success: true }, dataList: { diag_info: expect.any(Array) } });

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
const mainDevice = async (one: ReturnType<typeof of>) => {
  const { onlineDeviceList: [master] = [] } = await getNetworkMasters(one);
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
