import { Unanswered } from '#/core/changes/ensureSuccess';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { getDefaultPgId } from '#/core/helpers/getDefaultPgId';
import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { deviceAt, type Identity, routerAt, WrongPassword } from '#/model/onSite/deviceAccess';
import { errorMessage } from '#/services/device/DeviceError';
import { fetchLoqDeviceListFromKestroUrl } from '#/services/device/deviceLists';
import { kestroNeighborUrl } from '#/services/device/neighbors';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { belongsToNone, type ConflictDevice, isRouter, type ResolveResult } from './ConflictDevice';

/** The network that the devices are to join, with the address of its main device and a session there. */
export type SiteNetwork = {
  host?: string;
  sid?: string;
  networkName?: string;
  /** The password of its devices; absent while the network is being created. */
  password?: string;
};

type Seen = Identity & { ip: string };

const lookAround = async ({ host, sid }: SiteNetwork): Promise<Map<string, Seen>> => {
  const { neighbor = [] } = await kestroNeighborUrl(host, sid);
  return new Map(
    neighbor.map(({ devSN, ip, networkId, networkName, groupId, groupName }) => [
      devSN,
      { ip, networkId: `${networkId}`, networkName, groupId, groupName: `${groupName ?? ''}`, parentGroupId: '' },
    ]),
  );
};

const isSmartSwitch = async ({ host, sid }: SiteNetwork, sn: string) => {
  const { loqData } = await fetchLoqDeviceListFromKestroUrl(host, sid);
  return !!loqData?.some(({ serialNumber }) => serialNumber === sn);
};

const MAX_LOGIN_TRIES = 3;
/** A device that changes its network may be away for a moment, and the main device with it. */
const JOIN_POLL = { every: 2000, tries: 10 };

const join = async (device: ConflictDevice, typed: string, into: SiteNetwork, seen?: Seen) => {
  if (!seen) {
    throw new Error(
      I18n.t((await isSmartSwitch(into, device.sn)) ? 'domain.switchNeedsCloud' : 'domain.devUnreachable'),
    );
  }
  const networkId = `${device.toNetworkId || 0}`;
  const isNew = belongsToNone(networkId);
  const identity: Identity = {
    networkId,
    networkName: (!isNew && into.networkName) || 'default',
    groupId: '0',
    groupName: 'default',
    parentGroupId: isNew ? '' : getDefaultPgId(),
  };
  const networkPassword = isNew ? undefined : into.password;
  if (!isNew && !networkPassword) throw new Error(I18n.t('domain.passwordUnread'));
  const access = isRouter(device) ? routerAt(seen.ip) : deviceAt(seen.ip);

  const signIn = async (password: string) => {
    const sid = await access.open(password);
    // Another device may have got the address.
    if (!isRouter(device) && (await kestroSysinfoUrl(seen.ip, sid)).serial_num !== device.sn) {
      throw new Error(I18n.t('domain.devUnreachable'));
    }
    return { sid, password };
  };
  const enter = () =>
    signIn(typed || DEVICE_FACTORY_PASSWORD).catch((error) => {
      // An earlier attempt may already have set the network's own password.
      if (!networkPassword || !(error instanceof WrongPassword)) throw error;
      return signIn(networkPassword).catch(() => {
        throw error;
      });
    });

  let mayBeIn = false;
  for (let tries = 1; ; tries++) {
    try {
      const { sid, password } = await enter();
      mayBeIn = true;
      await access.join(sid, identity);
      if (networkPassword && password !== networkPassword) await access.setPassword(sid, networkPassword, identity);
      return;
    } catch (error) {
      if (tries < (mayBeIn ? JOIN_POLL.tries : MAX_LOGIN_TRIES) && !(error instanceof WrongPassword)) {
        await commonDelay(JOIN_POLL.every);
        continue;
      }
      // Move the device back: in the network with another password nobody could reach it, and no search would find it again.
      if (mayBeIn) {
        const goesBack = enter().then(({ sid }) => access.join(sid, seen));
        await goesBack.catch((reason) => {
          console.log('it is in neither network for sure:', errorMessage(reason));
          if (!(error instanceof WrongPassword)) throw new Unanswered();
        });
      }
      throw error;
    }
  }
};

/**
 * Moves devices into the network whose Wi-Fi the phone is on. `password`: that of their present network. If the new
 * network is still to be created, the devices only leave the present one. Ends when the main device sees the change.
 * Never fails.
 */
export const addOnSite = async (
  devices: ConflictDevice[],
  password: string,
  into: SiteNetwork,
): Promise<ResolveResult> => {
  const refusals: string[] = [];
  const locked: string[] = [];
  const joined: ConflictDevice[] = [];
  /** Those of `joined` that the main device does not see in the network yet. */
  let away: ConflictDevice[] = [];
  try {
    const seen = await lookAround(into);
    for (const device of devices) {
      try {
        await join(device, password, into, seen.get(device.sn));
        joined.push(device);
      } catch (error) {
        if (error instanceof WrongPassword) locked.push(device.sn);
        refusals.push(labelled(I18n.t('domain.devSn', { sn: device.sn }), errorMessage(error)));
      }
    }
    const look = async () => {
      const current = await lookAround(into).catch(() => new Map<string, Seen>());
      away = joined.filter(({ sn, toNetworkId }) => current.get(sn)?.networkId !== `${toNetworkId || 0}`);
    };
    if (joined.length) await poll(look, () => !away.length, JOIN_POLL);
    if (away.length) refusals.push(I18n.t('domain.flowUnderProcessing'));
  } catch (error) {
    refusals.push(errorMessage(error));
  }
  if (!refusals.length) return { status: 'SUCCESS', msg: '' };
  const left = devices.filter((device) => !joined.includes(device) || away.includes(device)).map(({ sn }) => sn);
  const refusal = { msg: refusals.join('\n'), wrongPassword: locked.length > 0, failDevices: locked.join(', ') };
  return { status: 'ERROR', ...refusal, left };
};
