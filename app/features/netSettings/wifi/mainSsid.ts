import { Canceled } from '#/core/changes/Canceled';
import { Urls } from '#/core/constants/Urls';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { keepSsids } from '#/model/settings/getWireless';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand } from '#/services/cloud/cloudCall';
import { hasSessionEnded } from '#/services/device/DeviceError';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { kestroPost } from '#/services/device/transport';
import type { Ssid } from '#/services/device/wireless';

// Sets the first SSID of a network, through the cloud or the web interface of older gateways.

/** An empty password: open to everybody. */
type MainSsid = { ssidName: string; password: string };

type CloudMainSsid = MainSsid & { isHidden: false; encryptionMode: string; bansSelectEnable: true };

const modeOf = ({ password }: MainSsid) => (password ? 'wpa_wpa2-psk' : 'open');

/** Stores the first SSID in the network's record. */
const keepMainSsid = (network: NetworkRecord, mainSsid: MainSsid) => {
  const [firstSsid, ...otherSsids] = network.ssidList ?? [];
  return keepSsids(network, [{ ...firstSsid, ...mainSsid, encryptionMode: modeOf(mainSsid) }, ...otherSsids], true);
};

/** Sets the name and password of the network's first Wi-Fi through the cloud, then stores them on the phone. */
const setViaNimbo = async (network: NetworkRecord, mainSsid: MainSsid) => {
  const { list } = await inGroup(network, (groupId) =>
    demand<{ list: { ssid_id?: number; id?: number }[] }>({
      via: 'direct',
      method: 'GET',
      route: Urls.nimboPath.getWifi(groupId),
    }),
  );
  const ssidId = list?.[0]?.ssid_id ?? list?.[0]?.id;
  if (ssidId === undefined) throw new Error(I18n.t('createNet.setFailed'));
  await inGroup(network, (groupId) =>
    demand({
      via: 'direct',
      method: 'POST',
      route: Urls.nimboPath.setWifi(groupId, ssidId),
      data: {
        ...mainSsid,
        isHidden: false,
        encryptionMode: modeOf(mainSsid),
        bansSelectEnable: true,
      } satisfies CloudMainSsid,
      quiet: true,
    }),
  );
  await keepMainSsid(network, mainSsid);
};

type Body = { username?: string; password?: string; cmdline?: string };

const post = (path: string, token: string | undefined, body: Body = {}) =>
  kestroPost(path.replace('{token}', encodeURIComponent(token ?? '')), '', body, {}, undefined, false, false);

const LOGIN_TRIES = 3;
const WRONG_PASSWORD = -1;

/**
 * Signs in to the web interface of the network's main device, and returns the session with its password. After a wrong
 * password, asks the user for another one at once: the device counts wrong ones, so none is repeated. Throws if the
 * device doesn't answer.
 */
const kestroLogin = async (network: NetworkRecord): Promise<Partial<NetworkRecord>> => {
  let password = network.kestroPassword;
  for (let failures = 0; failures < LOGIN_TRIES; ) {
    const body: Body = { username: network.kestroUserName, password };
    const { code, data } = await post('/cgi-bin/luci/admin/api/login', '', body).catch(() => ({ code: 1, data: null }));
    if (code === 0) return { kestroPassword: password, kestroUserToken: data?.stok };
    if (code === WRONG_PASSWORD) {
      password = await askDevicePassword(I18n.t('createNet.needNetAdminPwd'));
      if (password === undefined) throw new Canceled();
    } else {
      failures += 1;
      await commonDelay(1000);
    }
  }
  throw new Error('Network failed.');
};

const readSerialNumber = async ({ kestroUserToken }: Partial<NetworkRecord>): Promise<string | undefined> =>
  (await post('/cgi-bin/luci/{token}/admin/api/deviceinfo', kestroUserToken)).data?.serialNumber;

type OlderRadio = { radioIndex: number; radioType: string; channel: string; power: string };
const radio = (radioIndex: number, radioType: string): OlderRadio => ({
  radioIndex,
  radioType,
  channel: 'auto',
  power: 'auto',
});

/** Returns the serial number of the device that answers. Signs in again if the session has ended. */
const readReachedDevice = async (network: NetworkRecord): Promise<string | undefined> => {
  try {
    return await readSerialNumber(network);
  } catch (error) {
    if (!hasSessionEnded(error)) return undefined;
  }
  const access = await kestroLogin(network);
  const serialNumber = await readSerialNumber(access).catch(() => undefined);
  if (serialNumber === network.mainDeviceSn) await keepOnRecord(network, access, true);
  return serialNumber;
};

/** The Wi-Fi password is sent unencrypted, so never to a device of another network. */
const reachesMainDevice = async (network: NetworkRecord): Promise<boolean> => {
  const { ssidList, mainSsid, mainDeviceSn } = network;
  const isOnOwnWifi = !mainSsid || (await checkWifiConnect(ssidList, mainSsid)).success;
  return isOnOwnWifi && !!mainDeviceSn && (await readReachedDevice(network)) === mainDeviceSn;
};

/** The web interface of older gateways wants some fields in other forms. */
type OlderSsid = Omit<Ssid, 'enable' | 'ishidden'> & { enable: boolean; ishidden: boolean };
type OlderWifi = { radioList: OlderRadio[]; ssidList: OlderSsid[] };

/**
 * Sets the name and password of the network's first Wi-Fi in the web interface of the main device, then stores them on
 * the phone. Throws if the phone doesn't reach that device.
 */
const setViaKestro = async (network: NetworkRecord, mainSsid: MainSsid) => {
  if (!(await reachesMainDevice(network))) throw new Error(I18n.t('createNet.connectVUAndTryAgain'));
  const ssid: OlderSsid = {
    wlanId: 1,
    ssidName: mainSsid.ssidName,
    relatedRadio: '1,2',
    enable: true,
    ishidden: false,
    fowardType: 'bridge',
    vlanId: '1',
    encryptionMode: modeOf(mainSsid),
    ...(mainSsid.password && { password: mainSsid.password }),
  };
  const settings: OlderWifi = { radioList: [radio(1, '2.4G'), radio(2, '5G')], ssidList: [ssid] };
  const cmdline = JSON.stringify(settings);
  const { code } = await post('/cgi-bin/luci/{token}/admin/api/set_wireless', network.kestroUserToken, { cmdline });
  if (code !== 0) throw new Error('Network failed');
  await keepMainSsid(network, mainSsid);
};

/** Tries the cloud, then the main device. Throws the text to show. */
export const setMainSsid = async (network: NetworkRecord, mainSsid: MainSsid): Promise<void> => {
  if (network.nimboGroupId) {
    try {
      return await setViaNimbo(network, mainSsid);
    } catch (error) {
      console.log('the cloud does not set the Wi-Fi', error);
    }
  }
  if (!network.mainDeviceSn) throw new Error(I18n.t('createNet.networkCanNotConn'));
  await setViaKestro(network, mainSsid);
};
