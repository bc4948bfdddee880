import { DEVICE_ADMIN_USER, DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { getDefaultPgId } from '#/core/helpers/getDefaultPgId';
import { I18n } from '#/core/text/I18n';
import { poll } from '#/services/cloud/cloudCall';
import { kestroSetKestroPassword } from '#/services/device/adminPassword';
import { messageOf } from '#/services/device/DeviceError';
import { fetchLoqDeviceListFromKestroUrl } from '#/services/device/deviceLists';
import { kestroSetNetworkId } from '#/services/device/enrolment';
import { kovLogin, kovSetWebPassword } from '#/services/device/kov/access';
import { kovSetNetworkIdInfo } from '#/services/device/kov/system';
import { kestroLoginDev } from '#/services/device/login';
import { kestroNeighborUrl } from '#/services/device/neighbors';
import { belongsToNone, type ConflictDevice, isRouter, type ResolveResult } from './ConflictDevice';

/** The network that the devices are to join, as its main device is reached. */
export type SiteNetwork = {
  host?: string;
  sid?: string;
  networkName?: string;
  /** Of its devices; absent while the network is being created. */
  password?: string;
};

/** Why a device did not come along. */
class Refusal extends Error {
  constructor(
    key: string,
    readonly wrongPassword = false,
  ) {
    super(I18n.t(key));
  }
}

type Seen = { ip: string; networkId: string };

const lookAround = async ({ host, sid }: SiteNetwork): Promise<Map<string, Seen>> => {
  const { neighbor = [] } = await kestroNeighborUrl(host, sid);
  return new Map(neighbor.map(({ devSN, ip, networkId }) => [devSN, { ip, networkId: `${networkId}` }]));
};

const isSmartSwitch = async ({ host, sid }: SiteNetwork, sn: string) => {
  const { loqData } = await fetchLoqDeviceListFromKestroUrl(host, sid);
  return !!loqData?.some(({ serialNumber }) => serialNumber === sn);
};

type Identity = { networkId: string; networkName: string; groupId: string; groupName: string; parentGroupId: string };

const joinRouter = async (ip: string, identity: Identity, password: string, own?: string) => {
  const { code, msg, kestroSid } = await kovLogin(ip, password);
  if (code === 3) throw new Refusal('domain.passwordError', true);
  if (code !== 0 || !kestroSid) throw new Error(msg || I18n.t('domain.devUnreachable'));
  const given = await kovSetNetworkIdInfo(ip, kestroSid, identity);
  if (given.code !== 0) throw new Error(given.msg || I18n.t('domain.devRefused'));
  const changed = own ? await kovSetWebPassword(ip, kestroSid, own) : undefined;
  if (changed && changed.code !== 0) throw new Error(changed.msg || I18n.t('domain.devRefused'));
};

const joinDevice = async (ip: string, identity: Identity, password: string, own?: string) => {
  const host = `http://${ip}`;
  const sid = await kestroLoginDev(host, DEVICE_ADMIN_USER, password, 1, { stop: false });
  if (!sid) throw new Refusal('domain.passwordError', true);
  const { success, msg } = await kestroSetNetworkId(host, sid, identity);
  if (!success) throw new Error(msg || I18n.t('domain.devRefused'));
  if (own) {
    const network = { mainDeviceUrl: host, kestroUserToken: sid, lnid: identity.networkId, lgid: identity.groupId };
    await kestroSetKestroPassword(network, { newPassword: own }, false);
  }
};

const join = async (device: ConflictDevice, typed: string, into: SiteNetwork, seen?: Seen) => {
  if (!seen) {
    throw new Refusal((await isSmartSwitch(into, device.sn)) ? 'domain.switchNeedsCloud' : 'domain.devUnreachable');
  }
  const toNetworkId = `${device.toNetworkId || 0}`;
  const isNew = belongsToNone(toNetworkId);
  const identity: Identity = {
    networkId: toNetworkId,
    networkName: (!isNew && into.networkName) || 'default',
    groupId: '0',
    groupName: 'default',
    parentGroupId: isNew ? '' : getDefaultPgId(),
  };
  const password = typed || DEVICE_FACTORY_PASSWORD;
  const own = isNew ? undefined : into.password;
  await (isRouter(device) ? joinRouter : joinDevice)(seen.ip, identity, password, own);
};

const VERIFY = { every: 2000, tries: 10 };

/**
 * Moves devices into the network whose Wi-Fi the phone is on, with the password of their present network; devices that
 * are to join a network still to be created are made free for it. Ends when the main device sees them there. Never fails.
 */
export const addOnSite = async (
  devices: ConflictDevice[],
  password: string,
  into: SiteNetwork,
): Promise<ResolveResult> => {
  const refusals: string[] = [];
  const locked: string[] = [];
  const joined: ConflictDevice[] = [];
  try {
    const seen = await lookAround(into);
    for (const device of devices) {
      try {
        await join(device, password, into, seen.get(device.sn));
        joined.push(device);
      } catch (error) {
        if (error instanceof Refusal && error.wrongPassword) locked.push(device.sn);
        refusals.push(`${I18n.t('domain.devSn', { sn: device.sn })}: ${messageOf(error)}`);
      }
    }
    const isIn = (now: Map<string, Seen>) =>
      joined.every(({ sn, toNetworkId }) => now.get(sn)?.networkId === `${toNetworkId || 0}`);
    // A device that changes its network may be away for a moment, and the main device with it.
    const look = () => lookAround(into).catch(() => new Map<string, Seen>());
    if (joined.length && !(await poll(look, isIn, VERIFY))) refusals.push(I18n.t('domain.flowUnderProcessing'));
  } catch (error) {
    refusals.push(messageOf(error));
  }
  return refusals.length
    ? { status: 'ERROR', msg: refusals.join('\n'), wrongPassword: locked.length > 0, failDevices: locked.join(', ') }
    : { status: 'SUCCESS', msg: '' };
};
