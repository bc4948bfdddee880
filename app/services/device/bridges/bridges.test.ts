import { settings } from '#/core/settings';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../../simulator/air';
import type { Device } from '../../../../simulator/world';
import {
  isPykDeviceExcuting,
  nbGetHostname,
  nbGetSysinfo,
  nbMergeDevice,
  nbPingIpTool,
  nbRebootDevice,
  nbSetHostname,
  pykFastAutoChan,
  pykGetWorkModel,
  pykSetWorkModel,
} from './bridgeCare';
import {
  nbGetMgrWireless,
  nbGetNetworkConfig,
  nbGetNetworkId,
  nbGetPykCountryRadio,
  nbGetRadioConfig,
  nbSetMgrWireless,
  nbSetNetworkConfig,
  nbSetNetworkId,
  nbSetPykBandWidth,
  nbSetPykCountryCode,
  nbSetRadioConfig,
} from './bridgeDocuments';
import { getPykDeviceDetail, nbGetWdsInfoBySn } from './bridgeLists';
import { nbKestroLogin } from './bridgeLogin';
import { getWdsListInfo, getWdsListInfoLite } from './bridgePairs';
import { nbSetWebPassword } from './bridgePassword';
import { nbGetWebPassword } from './spare';

const sim = useSimulator({ site: 'bridges', speed: 20 });
const line = useFaultyLine(sim, '/lan');
const PASSWORD = 'Network-2026';
const named = (name: string) => sim.world.devices.find(({ hostName }) => hostName === name) as Device;
const of = (end: string) => sim.world.devices.find(({ mac }) => mac.endsWith(end)) as Device;

let host = '';
const signIn = async (ssid: string, password = PASSWORD) => {
  sim.world.newPhone.ssid = ssid;
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
  host = settings.endpoints.kestro254;
  return (await nbKestroLogin(host, 'anybody', password, 0, { stop: false })) ?? undefined;
};

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  line.mend();
});

test('a login ends by itself, with a refusal, or when it is stopped', async () => {
  expect(await signIn('@Tolvar-b6E10')).toMatch(/^\w{32}$/);
  for (let tries = 0; tries < 12; tries++) expect(await signIn('@Tolvar-b6E10', 'wrong')).toBe('');
  line.mend();
  expect(await nbKestroLogin(host, '', PASSWORD, 50, { stop: true })).toBeNull();
  expect(line.requests).toEqual([]);
  line.fault = () => ({ code: 1, error: 'busy' });
  await expect(nbKestroLogin(host, '', PASSWORD, 1, { stop: false })).rejects.toThrow('after 2 tries');
  expect(line.requests).toHaveLength(2);
  line.fault = () => '<title>Camera</title>';
  await expect(nbKestroLogin(host, '', PASSWORD, 50, { stop: false })).rejects.toThrow("can't be managed here");
});

test('one bridge reports all bridges, and answers for the others', async () => {
  const sid = await signIn('@Tolvar-b8D42');
  const [head, pier, self] = [named('Harbour office'), named('Pier'), named('Lighthouse')];
  const { wdsList = [], totalNum } = await getWdsListInfoLite(host, sid, self.serialNumber);
  expect([totalNum, wdsList.length]).toEqual([4, 1]);
  expect(wdsList[0]?.list_pair).toMatchObject({
    deviceList: [
      { role: 'ap', linkQuality: 'best', hostname: 'Harbour office' },
      { linkQuality: 'best', isCurrentConnect: true },
      { linkQuality: 'good' },
      { linkQuality: 'bad' },
    ],
    rssiQuality: 'bad',
    warnLevel: 1,
  });
  expect((await getWdsListInfo(host, sid)).wdsList?.[0]?.list_pair[0]).toMatchObject({
    dch: '100',
    dev_type: 'PYK300',
  });
  const { data } = await nbGetWdsInfoBySn(host, sid, null, pier.serialNumber);
  expect(data?.list_pair).toHaveLength(4);
  expect(await getPykDeviceDetail(host, sid, head.serialNumber, pier.serialNumber)).toMatchObject({
    code: 0,
    data: { sn: pier.serialNumber, channf: '-95' },
  });
  expect(await nbGetWdsInfoBySn(host, 'ended', null, pier.serialNumber)).toMatchObject({ code: 2 });
  expect(await nbGetSysinfo(host, sid, false, pier.serialNumber)).toMatchObject({ serial_num: pier.serialNumber });

  await nbSetHostname(host, sid, { name: 'Long pier' }, pier.serialNumber);
  expect([await nbGetHostname(host, sid, pier.serialNumber), await nbGetHostname(host, sid)]).toEqual([
    'Long pier',
    'Lighthouse',
  ]);
  expect(await nbPingIpTool(host, sid, pier.serialNumber, '192.168.63.101')).toBe(true);
  expect(await nbPingIpTool(host, sid, pier.serialNumber, '192.168.63.250')).toBe(false);
  line.mend();
  await expect(nbPingIpTool(host, sid, pier.serialNumber, '10.0.0.1; reboot')).rejects.toThrow('did not run');
  expect(line.requests).toEqual([]);
});

test('what is written to one bridge leaves the others alone', async () => {
  const sid = await signIn('@Tolvar-b8D42');
  const [head, pier, self] = [named('Harbour office'), of('8D:43'), named('Lighthouse')];
  const before = { pier: pier.ip, self: self.ip };
  const address = { proto: 'static', static_ip: '192.168.63.9', static_mask: '255.255.255.0', static_gateway: '' };
  await nbSetNetworkConfig(host, sid, { ...address, dns: '8.8.8.8 1.1.1.1' }, true, pier.serialNumber);
  expect([pier.ip, self.ip]).toEqual(['192.168.63.9', before.self]);
  const { wan } = await nbGetNetworkConfig(host, sid, false, pier.serialNumber);
  expect(wan).toMatchObject([{ ipaddr: '192.168.63.9', dns: '8.8.8.8 1.1.1.1' }]);
  await nbSetNetworkConfig(host, sid, { proto: 'dhcp' });
  expect(self.documents.network.wan).toEqual([{ proto: 'dhcp' }]);

  // The end at the recorder sets the channel of the link.
  await nbSetRadioConfig(host, sid, { channel: '161', distance: '2400' }, false, head.serialNumber);
  await nbSetPykBandWidth(host, sid, '80', false, head.serialNumber);
  expect(head.radios[1]).toMatchObject({ channel: 161, bandwidth: 80 });
  const { radioList } = await nbGetRadioConfig(host, sid, false, pier.serialNumber);
  expect(radioList?.[0]).toMatchObject({ type: '5G', channel: '161', txpower: 'auto', distance: '1000' });

  await nbSetPykCountryCode(host, sid, 'DE');
  const country = [{ country: 'DE', type: '5G' }, { country: 'DE' }];
  for (const device of [head, pier, self]) expect(device.documents.country_code).toMatchObject({ radioList: country });
  const { channel_5G } = await nbGetPykCountryRadio(host, sid, 'channellist');
  expect(channel_5G.at(-1)).toEqual({ channel: 140 });
  expect(await nbGetPykCountryRadio(host, sid)).toContainEqual({ name: 'China', shortName: 'CN' });

  expect((await pykGetWorkModel(host, sid, head.serialNumber)).data).toEqual({ model: 'standard' });
  expect(await pykSetWorkModel(host, sid, head.serialNumber, 'none')).toMatchObject({ code: 3 });
  expect(await pykSetWorkModel(host, sid, head.serialNumber, 'distance')).toMatchObject({ code: 0 });
  expect((await pykGetWorkModel(host, sid, self.serialNumber)).data).toEqual({ model: 'standard' });
  expect(await pykFastAutoChan(host, sid, head.serialNumber)).toMatchObject({ code: 0 });
  expect(head.radios[1]?.channel).not.toBe(161);
});

test('the Wi-Fi by which the bridges are managed', async () => {
  await signIn('Quarry-Bridges');
  const sid = await signIn('@Tolvar-b6E10');
  const read = async () => (await nbGetMgrWireless(host, sid)).ssidList;
  await nbSetMgrWireless(host, sid, false, 'ignored', 'ignored', 1);
  expect(await read()).toMatchObject([{ enable: 'false', ssidName: 'Quarry-Bridges', password: 'Quarry-2026' }]);
  await nbSetMgrWireless(host, sid, true, 'Yard', '', 0);
  expect(await read()).toMatchObject([{ enable: 'true', ssidName: 'Yard', encryptionMode: 'open', password: '' }]);
  // The first Wi-Fi of bridges that never had one.
  const harbour = await signIn('@Tolvar-b8D41');
  await nbSetMgrWireless(host, harbour, true, 'Harbour', 'Harbour-2026', 1);
  expect((await nbGetMgrWireless(host, harbour)).ssidList).toMatchObject([
    { ssidName: 'Harbour', ishidden: 'true', encryptionMode: 'wpa-psk', wlanId: '1' },
  ]);
});

test('a new pair becomes a network with a password of its own', async () => {
  const sid = await signIn('@Tolvar-b4A21', 'pelvo');
  const pair = [of('4A:21'), of('4A:22')];
  expect(await nbGetNetworkId(host, sid)).toMatchObject({ networkId: '0' });
  await nbSetNetworkId(host, sid, 'newlink0000001', 'New link');
  await nbSetWebPassword(host, sid, true, { lnid: 'newlink0000001', newPassword: PASSWORD });
  expect(pair).toMatchObject([0, 1].map(() => ({ networkId: 'newlink0000001', password: PASSWORD })));
  // The session has ended with the old password.
  await expect(nbGetNetworkId(host, sid)).rejects.toMatchObject({ code: 401 });
  const { data } = await nbGetWebPassword(host, await signIn('@Tolvar-b4A21'));
  expect(data).toMatchObject({ type: 'enc', networkId: 'newlink0000001' });
});

test('a network takes in a bridge that is linked to it', async () => {
  const sid = await signIn('@Tolvar-b6E37', 'pelvo');
  const [fresh, head] = [of('6E:37'), named('Gatehouse')];
  const { wdsList = [] } = await getWdsListInfoLite(host, sid);
  const ids = wdsList.flatMap(({ list_pair }) => list_pair.deviceList.map(({ networkId }) => networkId));
  expect(ids).toEqual(['quarrylink0001', 'quarrylink0001', '0', 'oldmill0000001']);
  const request = { fromNetworkId: '0', toNetworkId: head.networkId, type: 'noenc', password: 'wrong' } as const;
  const members = { fromSn: [fresh.serialNumber], sn: [head.serialNumber] };
  expect((await nbMergeDevice(host, sid, { ...request, ...members })).data).toMatchObject({ result: 'fail' });
  const merge = await nbMergeDevice(host, sid, { ...request, ...members, password: PASSWORD });
  expect(merge).toMatchObject({ code: 0, data: { result: 'success' } });
  await sim.world.clock.wait(20000);
  expect(fresh).toMatchObject({ networkId: head.networkId, password: PASSWORD });
});

test('a restart, and a bridge that does not answer', async () => {
  const sid = await signIn('@Tolvar-b6E10');
  const crane = named('Crane');
  expect(await isPykDeviceExcuting(host, sid)).toMatchObject({ code: 0, hasImg: 0 });
  expect(await nbRebootDevice(host, sid, true, crane.serialNumber)).toBe(true);
  expect(await isPykDeviceExcuting(host, sid)).toMatchObject({ hasImg: 1 });
  await expect(nbRebootDevice(host, sid, true, crane.serialNumber)).rejects.toThrow('did not restart');
  const alone = await getWdsListInfoLite(host, sid);
  expect(alone.wdsList?.flatMap(({ list_pair }) => list_pair.deviceList)).not.toContainEqual(
    expect.objectContaining({ sn: crane.serialNumber }),
  );
  line.fault = () => 'silent';
  const noAnswer = expect.stringContaining('No answer');
  await withShortTimeouts(async () => {
    await expect(nbGetRadioConfig(host, sid)).rejects.toMatchObject({ message: noAnswer });
    expect(await pykGetWorkModel(host, sid, crane.serialNumber)).toMatchObject({ code: -1000 });
  });
});
