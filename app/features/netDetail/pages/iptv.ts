import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { changedIn } from '#/core/helpers/changedIn';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { IPTV_AP_MODEL } from '#/model/catalog/models';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Sid } from '#/services/device/deviceCommand';
import { _kestroDevList, type ApEntry } from '#/services/device/deviceLists';
import { type Iptv, kestroGetIPTV, kestroSetIPTV } from '#/services/device/iptv';

/** The firmware of `IPTV_AP_MODEL` that can carry television. */
const IPTV_AP_RELEASE = '05232710';

/** Whether an access point can carry television. */
const canCarry = (device: ApEntry) =>
  transformDeviceInfo(device, false).deviceTypeName.includes(IPTV_AP_MODEL) &&
  !!device.software?.includes(IPTV_AP_RELEASE);

type IptvChoice = {
  isOpen: boolean;
  /** The serial numbers of the access points that carry the line. */
  carriers: string[];
};

export type IptvState = IptvChoice & {
  /** Those that can carry the line, or do. */
  accessPoints: ApEntry[];
  /** Carriers that the main device doesn't list any more. */
  missingCarriers: string[];
};

/** Throws if the answer lacks the settings: otherwise empty ones would be written. */
const readSettings = async (sid: Sid): Promise<Iptv> => {
  const { data } = await kestroGetIPTV(sid);
  if (!data) throw new Error(I18n.t('utils.getIptvInfoFail'));
  return data;
};

const serialNumbersIn = (text = '') => text.split(' ').filter(Boolean);

export const readIptv = (network: NetworkRecord): Promise<IptvState> =>
  atMainDevice(network, async (host, sid) => {
    const data = await readSettings(sid);
    const { devices = [] } = await ensureSuccess(_kestroDevList(host, sid));
    const carriers = serialNumbersIn(data.kiv_list);
    const isCarrier = ({ serialNumber }: ApEntry) => carriers.includes(serialNumber);
    return {
      isOpen: data.enable === '1',
      carriers,
      accessPoints: devices.filter((device) => canCarry(device) || isCarrier(device)),
      missingCarriers: carriers.filter((sn) => !devices.some(({ serialNumber }) => serialNumber === sn)),
    };
  });

/** Returns the current choice with the user's changes. */
const mergeChoice = (before: IptvChoice, after: IptvChoice, current: IptvChoice): IptvChoice => ({
  isOpen: after.isOpen === before.isOpen ? current.isOpen : after.isOpen,
  carriers: [
    ...current.carriers.filter((sn) => after.carriers.includes(sn) || !before.carriers.includes(sn)),
    ...after.carriers.filter((sn) => !before.carriers.includes(sn) && !current.carriers.includes(sn)),
  ],
});

/** Returns the settings with the user's changes. Switching the line off keeps the list of access points. */
const settingsWith = (settings: Iptv, before: IptvChoice, after: IptvChoice): Iptv => {
  const current = { isOpen: settings.enable === '1', carriers: serialNumbersIn(settings.kiv_list) };
  const { isOpen, carriers } = mergeChoice(before, after, current);
  if (isOpen && !carriers.length) throw new Error(I18n.t('netInfo.atLeastSelectOneKiv'));
  return {
    enable: isOpen ? '1' : '0',
    kiv_list: isOpen ? carriers.join(' ') : settings.kiv_list,
    vlan: settings.vlan,
    inport: settings.inport,
    last_vlan: settings.last_vlan,
    last_kiv_list: settings.last_kiv_list,
  };
};

/** Saves what the user has changed of the line for television. Returns whether it is on. */
export const saveIptv = async (network: NetworkRecord, before: IptvChoice, after: IptvChoice): Promise<boolean> => {
  const read = () => atMainDevice(network, (_, sid) => readSettings(sid));
  const newSettings = settingsWith(await read(), before, after);
  const isSet = async () => !Object.keys(changedIn(newSettings, await read())).length;
  await makeChange(() => atMainDevice(network, (_, sid) => ensureSuccess(kestroSetIPTV(sid, newSettings))), isSet);
  return newSettings.enable === '1';
};
