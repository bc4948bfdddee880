import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { type DeviceData, deviceCommand, inDeviceWords, type Sid } from '../deviceCommand';
import { kestroSetDevName } from '../deviceName';
import { ownDocument } from '../ownDocument';
import { stateRow } from '../ports';
import type { Stamps } from '../stamp';
import type { Ssid } from '../wireless';

// Nobody uses these today.

/** The state of a wireless bridge's link. */
export const sysinfo = deviceCommand((sid: Sid, atSecondAddress?: boolean, slow?: boolean) => ({
  sid,
  atSecondAddress,
  slow,
  method: 'devSta.get',
  module: 'wds_status',
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
}));

export const kestroSetNetBrideDevName = kestroSetDevName;

export const kestroGetNetBrideDevName = deviceCommand((sid: Sid, atSecondAddress?: boolean) => ({
  ...inDeviceWords,
  sid,
  atSecondAddress,
  method: 'devConfig.get',
  module: 'hostName',
  result: (data: DeviceData, reply): string => {
    if (!data?.name) throw new Error(reply.error || I18n.t('utils.deviceRefused'));
    return data.name;
  },
}));

/** The SSIDs over which two bridges are linked. */
const linkSettings = ownDocument<Stamps & { ssidList?: Ssid[] }>('pyk_wireless');

export const kestroPykwirelessGet = (sid: Sid, atSecondAddress?: boolean, slow?: boolean) =>
  linkSettings.read({ sid, atSecondAddress, slow });

/** Gives the links a name, `ssidName` or the maker's with `suffix`, and the pass phrase that all bridges know. */
export const kestroPykwirelessSet = (
  sid: Sid,
  suffix: string,
  atSecondAddress?: boolean,
  slow?: boolean,
  ssidName?: string,
) =>
  linkSettings.change({ sid, atSecondAddress, slow }, ({ ssidList = [] }) => {
    for (const ssid of ssidList) {
      ssid.ssidName = ssidName || `@Tolvar-pyk-${suffix}`;
      ssid.encryptionMode = 'wpa_wpa2-psk';
      ssid.password = settings.bridgePassPhrase;
    }
  });

/** The links of a wireless bridge. */
export const kestroWdsList = deviceCommand((...args: Parameters<typeof stateRow>) => ({
  ...stateRow(...args),
  module: 'wds_list',
}));
