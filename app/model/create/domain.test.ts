/*
 * Follows a home router through discovery, configuration, storage and upload to the cloud, and
 * then checks a switch's command lines, the rules for a project's data and the advice after a
 * failed search. The first test is one chain: the session, the network and the record that one
 * stage yields are used by the next, so its steps can't be reordered. The later tests don't use
 * its results.
 */
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { useSimulator } from '#/testing/simulator';
import { devicesAt, joinWifi } from '../../../simulator/air';
import { addDevice } from '../../../simulator/site/make';
import type { Device, Lan } from '../../../simulator/world';
import { checkProjectConfigValid } from './checkProjectConfigValid';
import { getFindDevErrorAdvice } from './getFindDevErrorAdvice';
import {
  checkDeviceOnline,
  createNewHomeNetwork,
  createNewHomeNetworkProject,
  setHomeSceneToNimbo,
} from './homeCreation';
import { type HomeCreateProgress, perpareCreateHomeNetData } from './homeDiscovery';
import { cloudSetPersistentconnect, syncNewNetworkToNimbo } from './newProject';
import { tazLogin, tazWebConfig } from './tazSwitch';

const sim = useSimulator();
const line = useFaultyLine(sim, '/lan');
const lanCalled = (id: string) => sim.world.lans.find((lan) => lan.id === id) as Lan;
const join = (ssid: string) => {
  sim.world.newPhone.ssid = ssid;
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
};

beforeAll(() => jest.spyOn(console, 'log').mockImplementation(() => {}));

test('a home router is found, gets its Internet and its Wi-Fi, and becomes a home in the cloud', async () => {
  join('@Tolvar-m2B90');
  const lan = lanCalled('new-router');
  const router = devicesAt(sim.world, lan.id)[0] as Device;
  // The fallback object satisfies the type only. Changing it wouldn't touch the router, and the
  // check for `portDown` would fail.
  const port = router.ports.find(({ name }) => name === 'WAN') ?? { up: false };
  const steps: string[] = [];
  const discover = () => {
    // The list is emptied in place, so that each expectation sees the steps of the latest run
    // alone.
    steps.length = 0;
    const note = ({ step, progress }: HomeCreateProgress) => void steps.push(`${step} ${progress}`);
    return perpareCreateHomeNetData(Urls.kestro, 'pelvo', '@Tolvar-m2B90', note);
  };
  port.up = false;
  expect(await discover()).toMatchObject({ code: 1002, error: 'portDown' });
  // Without a cable the search ends at 30, before the Internet is tested.
  expect(steps).toEqual(['login 10', 'checknet 30']);
  port.up = true;
  lan.internet = false;
  expect(await discover()).toMatchObject({ code: 1004, error: 'netConnectErr', dialType: 'dhcp' });
  // A failed Internet test ends at 100, whereas a successful discovery stops at 50, as checked
  // below.
  expect(steps.at(-1)).toBe('checknet 100');
  lan.internet = true;
  // A router that is too busy to tell doesn't count as offline.
  line.fault = ({ data }) => (JSON.stringify(data).includes('networkConnect') ? { code: 4, msg: 'busy' } : undefined);
  expect(await discover()).toMatchObject({ code: 0 });
  line.mend();
  const foundResult = await discover();
  expect(foundResult).toMatchObject({ code: 0, isNewNetwork: true, mainNetworkId: 0, resultCount: 1 });
  expect(steps.at(-1)).toBe('checknet 50');
  const { network } = foundResult;
  if (!network) throw new Error('nothing found');

  const { kestroSid } = foundResult;
  // The second Wi-Fi has no password, so it has to become an open one.
  const ssidList = [
    { ssidName: 'Birch', password: 'Birch-2027', relatedRadio: '1' },
    { ssidName: 'Birch 5G', relatedRadio: '2' },
  ];
  const settings = { networkName: 'Birch', networkMgrPwd: 'Birch-2026', wanConfigMap: {}, currentRoute: 1, ssidList };
  // `isNeedConfigWan` is left out and defaults to false, so the step for the Internet lines isn't
  // run.
  const create = () => createNewHomeNetwork(Urls.kestro, network, 'birch1', 1700000000, kestroSid, settings);
  // This result comes from setting the Wi-Fi, the last step. Code 0 therefore means that the
  // password, group and identity steps have succeeded too.
  expect(await create()).toEqual({ code: 0, msg: '' });
  expect(router).toMatchObject({ networkId: 'birch1', password: 'Birch-2026' });
  expect(lan.documents.wireless).toMatchObject({
    networkId: 'birch1',
    ssidList: [
      { ssidName: 'Birch', password: 'Birch-2027', encryptionMode: 'wpa_wpa2-psk', relatedRadio: '1' },
      { ssidName: 'Birch 5G', encryptionMode: 'open', wlanId: '2' },
    ],
  });
  const [mainDevice] = network.masterList ?? [];
  if (!mainDevice) throw new Error('no main device');
  // `createNewHomeNetwork` has already stored a record with this id. Storing it again must replace
  // that record, so the query below finds exactly one.
  const record = await createNewHomeNetworkProject({
    ...settings,
    networkId: 'birch1',
    mainDevice,
    networkData: network,
    kestroSid,
    timeStamp: 1700000000,
  });
  expect(networkStore.queryNetwork()).toEqual([record]);
  // In the record, `wlanId` is a number counted from 1, while the router's own document has the
  // string '2' for the second Wi-Fi.
  expect(record).toMatchObject({ ssidList: [{ wlanId: 1, ishidden: 'false' }, { encryptionMode: 'open' }] });

  // The record exists by now, so false means that the device isn't in the cloud's list of online
  // devices. After signing in and syncing, the same call gives true.
  expect(await checkDeviceOnline('birch1', router.serialNumber)).toBe(false);
  await signIn();
  expect(await syncNewNetworkToNimbo('birch1', [mainDevice], true)).toMatchObject({ syncStatus: true });
  expect(await checkDeviceOnline('birch1', router.serialNumber)).toBe(true);
  expect(await cloudSetPersistentconnect([mainDevice], 'birch1')).toEqual({ code: 0, msg: '' });
  await setHomeSceneToNimbo('birch1');
  // The scene is the `nimboKey` of the first entry in `smartSceneList`, which `homePlace` takes
  // over.
  expect(sim.world.networks.find(({ lnid }) => lnid === 'birch1')?.sceneType).toBe('DEWELLING');
});

test('a managed switch runs command lines after a login', async () => {
  join('CedarLane');
  const { ip } = addDevice(sim.world, lanCalled('villa'), { productType: 'SWITCH', productClass: 'SW24' });
  expect(await tazLogin(ip, { passwords: 'wrong' })).toMatchObject({ code: 401 });
  // Without `passwords` the login falls back to a default that this switch accepts. The cookie has
  // to be handed to each later call.
  const { code, cookie } = await tazLogin(ip);
  expect([code, cookie]).toEqual([0, expect.stringMatching(/^SID=\w+; path=\/;LANG=en/)]);
  const command = 'cwmp\r\ncpe inform interval 30';
  // The switch repeats the command with plain line feeds, so the one carriage return is removed
  // before comparing.
  expect(await tazWebConfig(ip, { cookie }, { command, mode_url: 'config' })).toMatchObject({
    code: 0,
    data: expect.stringContaining(`${command.replace('\r', '')}\nCWMP: enable`),
  });
  // With no command given, the configuration is shown instead.
  expect(await tazWebConfig(ip, { cookie })).toMatchObject({ data: expect.stringContaining('show cwmp config') });
});

// Each of the first five rows breaks one rule, and the last breaks none, so its key is empty. The
// lengths sit on the limits: a name may have 32 characters but not 33, an alias 64 but not 65.
test.each([
  ['a'.repeat(33), 'Harbour-2026', 'home', '', 'validate.projectNameRules'],
  ['Harbour', undefined, 'home', '', 'domain.setDevMngPassword'],
  ['Harbour', '12345678', 'home', '', 'utils.devPwdNoAllCharAndNumEn'],
  ['Harbour', 'Harbour-2026', '', '', 'domain.selectProgramType'],
  ['Harbour', 'Harbour-2026', 'COMMON', 'a'.repeat(65), 'domain.aliasSceneName'],
  ['a'.repeat(32), 'Harbour-2026', 'COMMON', 'a'.repeat(64), ''],
])('%s, %s, %s, %s: %s', (name, password, scene, alias, key) => {
  // An empty key gives `isValid: true` and an empty `msg`; otherwise the translated text is
  // expected.
  expect(checkProjectConfigValid(name, password, scene, alias)).toMatchObject({
    isValid: !key,
    msg: key && I18n.t(key),
  });
});

test('the advice fits the phone', () => {
  const advice = (...args: Parameters<typeof getFindDevErrorAdvice>) => {
    const { advice1, advice2, type } = getFindDevErrorAdvice(...args);
    return [advice1, advice2, type];
  };
  const said = (...keys: string[]) => keys.map((key) => I18n.t(`domain.${key}`));
  // Mobile data replaces both texts, whatever the platform, but the type still follows the kind of
  // error.
  expect(advice(true, 'kestroTimeoutErrorS', 'ios')).toEqual([...said('noFoundNetDev', 'plsCloseDataNet'), 'type254']);
  expect(advice(false, 'kestroPostError', 'android')).toEqual([
    ...said('cannotGetInfo', 'plsClickNetCheck'),
    'type253',
  ]);
  // A wrong password has no entry among the reasons, so there is no advice and no button.
  expect(getFindDevErrorAdvice(false, 'kestroPasswordError', 'ios')).toEqual({});
});
