import { Errorcode } from '#/core/constants/Errorcode';
import { I18n } from '#/core/text/I18n';
import { DeviceError } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { kestroGetNetworkId, type NetworkIdentity } from '#/services/device/enrolment';
import { parsed } from '#/services/device/kov/kovCall';
import { kovGetNetworkIdInfo } from '#/services/device/kov/system';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import type { OnSiteNetwork } from './keepOnRecord';

/** The phone is on another network's Wi-Fi, whose devices have the same addresses and often the same password. */
export class OtherNetwork extends DeviceError {
  /** `isNew`: it belongs to none, as after a reset. */
  constructor(
    readonly isNew = false,
    message?: string,
  ) {
    const { showmsg, code } = Errorcode[isNew ? 'netinfo_authNewDevice' : 'netinfo_authWrongLnid'];
    super(message ?? showmsg, code);
  }
}

/** What came from the cloud without an id of its own is known there by its group, and the devices don't know that. */
const hasOwnId = ({ lnid }: OnSiteNetwork) => !!lnid && !lnid.startsWith('old_');

/** Fails unless a device of this identity belongs to the network. */
export const demandOwn = (network: OnSiteNetwork, identity?: Pick<NetworkIdentity, 'networkId'>) => {
  const id = `${identity?.networkId}`;
  if (hasOwnId(network) && id !== network.lnid) throw new OtherNetwork(id === '0');
};

/** Whoever has logged in at an address asks so whose device that is, before anything is stored or written. */
export const demandOwnDevice = async (network: OnSiteNetwork, host: Host, sid: Sid) => {
  if (!hasOwnId(network)) return;
  const { msg, data } = await kestroGetNetworkId(host, sid);
  if (data?.networkId === undefined) throw new Error(msg || I18n.t('utils.deviceRefused'));
  demandOwn(network, data);
};

/** The same at a command-line router. One that tells of no network may have just taken another's place. */
export const demandOwnRouter = async (network: OnSiteNetwork, address: string, auth: string) => {
  const { data } = await kovGetNetworkIdInfo(address, auth);
  const identity = typeof data === 'string' ? parsed(data) : data;
  if (!['', '0'].includes(`${identity?.networkId ?? ''}`)) demandOwn(network, identity);
};

/** Fails when another device answers there: in another network somebody else's has its address, and often its password. */
export const demandSameDevice = async (serialNumber: string | undefined, host: Host, sid: Sid) => {
  const { serial_num: found = serialNumber } = await kestroSysinfoUrl(host, sid);
  if (found !== serialNumber) throw new OtherNetwork();
};
