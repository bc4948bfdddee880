import { atMainDevice } from '#/components/network/mainDeviceSession';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { IPTV_AP_MODEL } from '#/model/catalog/models';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Sid } from '#/services/device/deviceCommand';
import { _kestroDevList, type ApEntry } from '#/services/device/deviceLists';
import { type Iptv, kestroGetIPTV, kestroSetIPTV } from '#/services/device/iptv';

/** The firmware of that access point which can do it. */
const BUILD = '05232710';

const canCarry = (device: ApEntry) =>
  transformDeviceInfo(device, false).deviceTypeName.includes(IPTV_AP_MODEL) && !!device.software?.includes(BUILD);

export type IptvState = {
  isOpen: boolean;
  /** The serial numbers of those that carry the line; some of them may be gone. */
  carriers: string[];
  accessPoints: ApEntry[];
};

/** An answer without the settings is none: what was written after it would be empty. */
const readSettings = async (sid: Sid): Promise<Iptv> => {
  const { data } = await kestroGetIPTV(sid);
  if (!data) throw new Error(I18n.t('utils.getIptvInfoFail'));
  return data;
};

const wordsOf = (text = '') => text.split(' ').filter(Boolean);

export const readIptv = (network: NetworkRecord): Promise<IptvState> =>
  atMainDevice(network, async (host, sid) => {
    const data = await readSettings(sid);
    const { success, msg, devices = [] } = await _kestroDevList(host, sid);
    if (!success) throw new Error(msg);
    return { isOpen: data.enable === '1', carriers: wordsOf(data.kiv_list), accessPoints: devices.filter(canCarry) };
  });

/** While it is off the access points stay noted for the next time. */
export const saveIptv = (network: NetworkRecord, { isOpen, carriers }: Omit<IptvState, 'accessPoints'>) =>
  atMainDevice(network, async (_, sid) => {
    const data = await readSettings(sid);
    const settings: Iptv = {
      enable: isOpen ? '1' : '0',
      kiv_list: isOpen ? carriers.join(' ') : data.kiv_list,
      vlan: data.vlan,
      inport: data.inport,
      last_vlan: data.last_vlan,
      last_kiv_list: data.last_kiv_list,
    };
    await kestroSetIPTV(sid, settings);
  });
