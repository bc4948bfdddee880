import { Errorcode } from '#/core/constants/Errorcode';
import { I18n } from '#/core/text/I18n';
import { DeviceError } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { kestroGetNetworkId, type NetworkIdentity } from '#/services/device/enrolment';
import { parseOutput } from '#/services/device/kov/kovCall';
import { kovGetNetworkIdInfo } from '#/services/device/kov/system';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import type { OnSiteNetwork } from './keepOnRecord';

/** The phone is on another network's Wi-Fi, whose devices have the same addresses and often the same password. */
export class OtherNetwork extends DeviceError {
  /** `isNew`: the device belongs to no network, as after a reset. */
  constructor(
    readonly isNew = false,
    message?: string,
  ) {
    const { showmsg, code } = Errorcode[isNew ? 'netinfo_authNewDevice' : 'netinfo_authWrongLnid'];
    super(message ?? showmsg, code);
  }
}

/** A network without an id of its own is known to the cloud by its group, which the devices don't know. */
const hasOwnId = ({ lnid }: OnSiteNetwork) => !!lnid && !lnid.startsWith('old_');

/** Throws unless a device of this identity belongs to the network. */
export const demandOwn = (network: OnSiteNetwork, identity?: Pick<NetworkIdentity, 'networkId'>) => {
  const id = `${identity?.networkId}`;
  if (hasOwnId(network) && id !== network.lnid) throw new OtherNetwork(id === '0');
};

/**
 * Throws unless the device belongs to the network. To be called after a login, before anything is stored or written.
 */
export const demandOwnDevice = async (network: OnSiteNetwork, host: Host, sid: Sid) => {
  if (!hasOwnId(network)) return;
  const { msg, data } = await kestroGetNetworkId(host, sid);
  if (data?.networkId === undefined) throw new Error(msg || I18n.t('utils.deviceRefused'));
  demandOwn(network, data);
};

/**
 * Throws if a command-line router belongs to another network. One that reports none passes: it may have just replaced
 * another.
 */
export const demandOwnRouter = async (network: OnSiteNetwork, address: string, auth: string) => {
  const { data } = await kovGetNetworkIdInfo(address, auth);
  const identity = typeof data === 'string' ? parseOutput(data) : data;
  if (!['', '0'].includes(`${identity?.networkId ?? ''}`)) demandOwn(network, identity);
};

/** Throws if another device answers: in another network, one has the same address, and often the same password. */
export const demandSameDevice = async (serialNumber: string | undefined, host: Host, sid: Sid) => {
  const { serial_num: reportedSn = serialNumber } = await kestroSysinfoUrl(host, sid);
  if (reportedSn !== serialNumber) throw new OtherNetwork();
};
