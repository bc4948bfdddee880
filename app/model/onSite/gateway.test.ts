import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { networkStore } from '#/model/store/networkStore';
import { wifi } from '#/platform/wifi';
import { demand } from '#/services/cloud/cloudCall';
import { webcliSendCommand } from '#/services/cloud/commandRelay';
import { getWanPortConfig } from '#/services/cloud/gateway';
import { nimboPost } from '#/services/cloud/transport';
import { openDeviceWebTunnel } from '#/services/cloud/webTunnels';
import { useOddDevice } from '#/services/device/oddDevice.fixture';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { kestroGetWireless, type Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../simulator/air';
import type { Device, Lan } from '../../../simulator/world';
import { kestroSetKestroPassword } from './adminPassword';
import type { OnSiteNetwork } from './keepOnRecord';
import { kestroReLogin } from './reLogin';
import { kestroSetLan } from './spare';
import { kestroGetWan, kestroSetWan } from './wan';
import { kestroSetWireless } from './wireless';

const PASSWORD = 'Network-2026';

const stored = jest.spyOn(networkStore, 'updateNetwork').mockResolvedValue();

// The cloud opens a tunnel at the speed of the simulated clock.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: () => new Promise((resolve) => setTimeout(resolve, 30)),
}));

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

describe('what is changed on the gateway shows in the cloud', () => {
  const sim = useSimulator({ speed: 100 });
  const network: OnSiteNetwork = { lnid: 'harborview0001', kestroPassword: PASSWORD };
  let gateway: Device;
  let sn: string;

  beforeAll(async () => {
    gateway = mainDeviceOf(sim.world, sim.world.lans[0] as Lan) as Device;
    sn = gateway.serialNumber;
    network.nimboGroupId = sim.world.networks.find(({ lnid }) => lnid === network.lnid)?.groupId;
    const login = await nimboPost('/login/password', { account: 'installer@example.com', password: PASSWORD });
    store.dispatch(appActions.setNimboAuth(login));
  });
  beforeEach(() => kestroReLogin(network, 1, { stop: false }));

  test('Wi-Fi', async () => {
    const { ssidList = [] } = await kestroGetWireless(network);
    const [firstSsid, ...otherSsids] = ssidList as [Ssid, ...Ssid[]];
    const renamed = { ...firstSsid, ssidName: 'Harbour & "Café" 港', password: 'welcome 2027' };
    await kestroSetWireless(network, [renamed, ...otherSsids]);
    const route = Urls.nimboPath.getWifi(network.nimboGroupId as number);
    const { list } = await demand<{ list: Ssid[] }>({ via: 'direct', method: 'GET', route });
    expect(list?.map(({ ssidName }) => ssidName)).toEqual([
      renamed.ssidName,
      ...otherSsids.map(({ ssidName }) => ssidName),
    ]);
    expect(list?.[0]?.password).toBe(renamed.password);
  });

  test('WAN', async () => {
    await kestroSetWan(network, { proto: 'pppoe', adsl_user: 'hotel@isp', adsl_pass: `it's "1"` });
    const { data } = await getWanPortConfig(sn);
    expect(data).toMatchObject([{ proto: 'pppoe', username: 'hotel@isp', password: `it's "1"` }]);
  });

  test('LAN', async () => {
    const { lan = [] } = await kestroGetWan(network);
    await kestroSetLan(undefined, network.kestroUserToken, network, { ...lan[0], limit: '120', leasetime: '60' });
    const echoes = await webcliSendCommand([sn], ['dev_config get -m network']);
    expect(echoes).toMatchObject([{ cliResponseList: [{ rsp: { lan: [{ limit: '120', leasetime: '60' }] } }] }]);
  });

  test('the administrator password, with quotes, blanks and letters of other alphabets', async () => {
    const newPassword = ` it's "Ключ" \\ 密码 \`2026\` `;
    await kestroSetKestroPassword(network, { newPassword });
    expect(await kestroReLogin({ kestroPassword: PASSWORD }, 1, { stop: false }, undefined, false)).toBeUndefined();
    expect(await kestroReLogin(network, 1, { stop: false })).toBeTruthy();
    // The cloud logs in with the password that it knows now.
    const { tunnelInfo } = await openDeviceWebTunnel(network, sn);
    expect(await kestroSysinfoUrl(tunnelInfo?.weburl, tunnelInfo?.kestroSid)).toMatchObject({ serial_num: sn });
  });

  test('a session that ends between reading and writing changes nothing, and the work can be done again', async () => {
    const { wan } = await kestroGetWan(network);
    const session = gateway.sessions.get(network.kestroUserToken as string);
    jest.spyOn(gateway.sessions, 'get').mockReturnValueOnce(session).mockReturnValueOnce(undefined);
    const change = () => kestroSetWan(network, { proto: 'dhcp' }, true);
    stored.mockClear();
    await expect(change()).rejects.toMatchObject({ code: 401, message: I18n.t('utils.kestroLoginExpireTip') });
    expect((await getWanPortConfig(sn)).data).toMatchObject(wan ?? []);
    expect(network.wanInfo).toEqual(wan?.[0]);
    expect(stored).not.toHaveBeenCalled();

    await kestroReLogin(network, 1, { stop: false });
    await change();
    expect((await getWanPortConfig(sn)).data).toEqual([{ proto: 'dhcp', tag: '-1', vlanid: '' }]);
  });
});

describe('a device that does not answer properly', () => {
  const device = useOddDevice();

  test.each([
    ['with a page', '<!doctype html><title>Sign in</title>'],
    ['with half a document', '{"code": 0, "data": {"ssidList": [{"wlanId": "1"'],
    ['as an older protocol does', { status: 'ok', ssidList: [] }],
    ['with nothing', ''],
    ['not at all', null],
  ])('answers %s: nothing is written, and the record stays', async (_, answer) => {
    device.answers = [answer];
    const network: OnSiteNetwork = { lnid: 'n1', kestroUserToken: 's1', mainSsid: 'Old' };
    const before = { ...network };
    await expect(kestroSetWireless(network, [{ ssidName: 'New' }])).rejects.toThrow(/\w/);
    await expect(kestroSetWan(network, { proto: 'dhcp' })).rejects.toThrow(/\w/);
    expect(device.requests.map(({ body }) => body.method)).toEqual(['acConfig.get', 'devConfig.get']);
    expect(network).toEqual(before);
  });

  test('a new password whose answer is lost is kept if the device lets us in with it, now or later', async () => {
    jest.spyOn(wifi, 'getSSID').mockResolvedValue('');
    const network: OnSiteNetwork = { lnid: 'n1', kestroUserToken: 's1', kestroPassword: 'Old-2026' };
    device.answers = [null, { code: 0 }];
    const change = kestroSetKestroPassword(network, { newPassword: 'New-2026' });
    // The application may end before the answer comes.
    expect(stored).toHaveBeenLastCalledWith({ lnid: 'n1', triedPassword: 'New-2026' });
    await expect(change).rejects.toThrow();
    expect(network.kestroPassword).toBe('Old-2026');
    device.answers = [{ code: 0 }, { code: 0, data: { sid: 's2' } }, { code: 0, data: { networkId: 'n1' } }];
    expect(await kestroReLogin(network, 1, { stop: false })).toBe('s2');
    expect(network).toMatchObject({ kestroPassword: 'New-2026', triedPassword: undefined });

    network.kestroPassword = 'Old-2026';
    device.answers = [null, { code: 0, data: { sid: 's2' } }];
    await kestroSetKestroPassword(network, { newPassword: 'New-2026' });
    expect(network.kestroPassword).toBe('New-2026');
  });
});
