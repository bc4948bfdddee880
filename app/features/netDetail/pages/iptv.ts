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
  gone: string[];
};

/** Throws if the answer lacks the settings: otherwise empty ones would be written. */
const readSettings = async (sid: Sid): Promise<Iptv> => {
  const { data } = await kestroGetIPTV(sid);
  if (!data) throw new Error(I18n.t('utils.getIptvInfoFail'));
  return data;
};

const wordsOf = (text = '') => text.split(' ').filter(Boolean);

export const readIptv = (network: NetworkRecord): Promise<IptvState> =>
  atMainDevice(network, async (host, sid) => {
    const data = await readSettings(sid);
    const { devices = [] } = await ensureSuccess(_kestroDevList(host, sid));
    const carriers = wordsOf(data.kiv_list);
    const carries = ({ serialNumber }: ApEntry) => carriers.includes(serialNumber);
    return {
      isOpen: data.enable === '1',
      carriers,
      accessPoints: devices.filter((device) => canCarry(device) || carries(device)),
      gone: carriers.filter((sn) => !devices.some(({ serialNumber }) => serialNumber === sn)),
    };
  });

/** Applies what the user has changed since `before` to the present choice. */
const changed = (current: IptvChoice, before: IptvChoice, wanted: IptvChoice): IptvChoice => ({
  isOpen: wanted.isOpen === before.isOpen ? current.isOpen : wanted.isOpen,
  carriers: [
    ...current.carriers.filter((sn) => wanted.carriers.includes(sn) || !before.carriers.includes(sn)),
    ...wanted.carriers.filter((sn) => !before.carriers.includes(sn) && !current.carriers.includes(sn)),
  ],
});

/** Returns whether the line is on. Switching it off keeps the list of access points. */
export const saveIptv = async (network: NetworkRecord, before: IptvChoice, wanted: IptvChoice): Promise<boolean> => {
  const next = (data: Iptv): Iptv => {
    const current = { isOpen: data.enable === '1', carriers: wordsOf(data.kiv_list) };
    const { isOpen, carriers } = changed(current, before, wanted);
    if (isOpen && !carriers.length) throw new Error(I18n.t('netInfo.atLeastSelectOneKiv'));
    return {
      enable: isOpen ? '1' : '0',
      kiv_list: isOpen ? carriers.join(' ') : data.kiv_list,
      vlan: data.vlan,
      inport: data.inport,
      last_vlan: data.last_vlan,
      last_kiv_list: data.last_kiv_list,
    };
  };
  const read = () => atMainDevice(network, (_, sid) => readSettings(sid));
  const settings = next(await read());
  const isSet = async () => !Object.keys(changedIn(settings, await read())).length;
  await makeChange(() => atMainDevice(network, (_, sid) => ensureSuccess(kestroSetIPTV(sid, settings))), isSet);
  return settings.enable === '1';
};
