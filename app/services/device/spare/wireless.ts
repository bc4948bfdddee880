import { deviceCommand, type Host, inDeviceWords, type Sid } from '../deviceCommand';
import type { DeviceNetwork } from '../deviceNetwork';
import { stateRow } from '../ports';
import { byBand, type RadioSettings, radios, tune } from '../radio';
import { stamp } from '../stamp';
import { kestroGetWireless, type Radio, type Ssid, type WirelessConfig } from '../wireless';

// Nobody uses these today.

const newRadio = (radioIndex: string, type: string, hwmode: string): Radio => ({
  radioIndex,
  type,
  channel: 'auto',
  country: 'CN',
  hwmode,
  txpower: 'auto',
  enable: 'true',
  maxSta: '64',
});

/** Returns the fields that say how clients join the SSID: with a password, or without one. */
const accessOf = (ssidName: string, password = '') => ({
  ssidName,
  encryptionMode: password ? 'wpa_wpa2-psk' : 'open',
  password,
});

const newSsid = (ssidName: string, password?: string): Ssid => ({
  wlanId: '1',
  relatedRadio: '1,2',
  mode: 'ap',
  ssidEncode: 'utf-8',
  ishidden: 'false',
  enable: 'true',
  ...accessOf(ssidName, password),
  fowardType: 'bridge',
  vlanId: '1',
  bandSelectEnable: 'false',
  guest: 'false',
});

/**
 * Reads a device's Wi-Fi settings, and returns them with a new name and password for the first Wi-Fi. Writes nothing.
 * If the device has no settings yet, returns new ones. `time`: when the settings are changed, which they note.
 */
export const kestroNewWireless = async (
  network: DeviceNetwork,
  ssidName: string,
  password: string | undefined,
  time: number,
): Promise<WirelessConfig> => {
  let document = await kestroGetWireless(network);
  const { ssidList = [], radioList = [] } = document;
  const [firstSsid] = ssidList;
  if (firstSsid) {
    stamp(document, time);
    Object.assign(firstSsid, accessOf(ssidName, password));
  } else if (radioList.length) {
    const relatedRadio = radioList.length === 1 ? '1' : '1, 2';
    document.ssidList = [{ ...newSsid(ssidName, password), relatedRadio }];
  } else {
    document = stamp(
      {
        version: '1.0.0',
        networkId: network.lnid,
        groupId: network.lgid,
        apIsolate: 'false',
        ssidIsolate: 'false',
        radioList: [newRadio('1', '2.4G', '11ng'), newRadio('2', '5G', '11ac')],
        ssidList: [newSsid(ssidName, password)],
      },
      time,
    );
  }
  if (password === undefined) delete document.ssidList?.[0]?.password;
  return document;
};

export const getKestroSsidMacFilterGroupNum = deviceCommand((sid: Sid) => ({
  sid,
  method: 'devSta.get',
  module: 'ssidMacFilter',
  data: { action: 'get_total_ssidacl_num' },
  noParse: true,
  form: 'record',
}));

/** `sn`: the access points; all when empty. `randNum`: a number as text. */
type ChannelRequest = { sn: string[]; randNum: string };

/** Tells the access points to choose new channels. */
export const kestroTunnelFastAutoChannel = deviceCommand(
  (host: Host, sid: Sid, request: ChannelRequest, slow?: boolean) => ({
    ...inDeviceWords,
    host,
    sid,
    slow,
    method: 'devSta.set',
    module: 'fastAutoChan',
    data: request,
  }),
);

export const kestroFastAutoChannel = (sid: Sid, request: ChannelRequest, slow?: boolean) =>
  kestroTunnelFastAutoChannel(undefined, sid, request, slow);

export const kestroGetPortRadioInfo = deviceCommand((...args: Parameters<typeof stateRow>) => ({
  ...stateRow(...args),
  module: 'radioInfo',
}));

export const kestroRadioGet = (sid: Sid, atSecondAddress?: boolean, slow?: boolean) =>
  radios.read({ sid, atSecondAddress, slow });

/** Changes the first radio and, if channel and power are given for it, the second. */
export const kestroRadioSet = (sid: Sid, settings: RadioSettings, atSecondAddress?: boolean, slow?: boolean) =>
  radios.change({ sid, atSecondAddress, slow }, ({ radioList = [] }) => {
    const [band24, band5] = byBand(settings);
    tune(radioList[0], band24);
    if (band5.channel && band5.txpower) tune(radioList[1], band5);
  });
