import { Errorcode } from '#/core/constants/Errorcode';
import { I18n } from '#/core/text/I18n';
import { wifi } from '#/platform/wifi';
import { getAndroidNetInfoLocalErrMsg } from './localLoginError';

jest.mock('#/platform/wifi', () => ({
  wifi: { isWiFiEnabled: async () => true, getSSID: jest.fn(), getIP: jest.fn() },
}));

beforeEach(() => void jest.spyOn(console, 'log').mockImplementation());

const [none, noIp] = ['<unknown ssid>', '0.0.0.0'];

test.each<[string | { message: string; kind: string }, string, string, keyof typeof Errorcode]>([
  ['incorrect network', none, noIp, 'netinfo_authWrongLnid'],
  ['new device', none, noIp, 'netinfo_authNewDevice'],
  ['Timeout', none, noIp, 'netinfo_authNoSsid'],
  ['Timeout', 'Lobby', noIp, 'netinfo_authNoIp'],
  ['Timeout', 'Lobby', '192.168.1.9', 'netinfo_authTimeout'],
  ['网络连接超时', 'Lobby', '192.168.1.9', 'netinfo_authTimeout'],
  [{ message: 'Please wait', kind: 'timeout' }, 'Lobby', '192.168.1.9', 'netinfo_authTimeout'],
  [{ message: 'No access', kind: 'offline' }, 'Lobby', '192.168.1.9', 'netinfo_authNetFailed'],
  ['wrong password', 'Lobby', '192.168.1.9', 'netinfo_authUnknown'],
])('%j on %s with %s', async (failure, ssid, ip, reason) => {
  jest.mocked(wifi.getSSID).mockResolvedValue(ssid);
  jest.mocked(wifi.getIP).mockResolvedValue(ip);
  const { code, showmsg, method } = Errorcode[reason];
  expect(await getAndroidNetInfoLocalErrMsg(failure)).toEqual({
    code,
    msg: expect.stringContaining(showmsg),
    method,
    ssid: ssid === none ? I18n.t('common.noSSIDName') : ssid,
  });
});

test('a phone that cannot read its Wi-Fi counts as being on none', async () => {
  jest.mocked(wifi.getSSID).mockRejectedValue(new Error('not allowed'));
  expect(await getAndroidNetInfoLocalErrMsg('Timeout')).toMatchObject({ code: Errorcode.netinfo_authNoSsid.code });
});
