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

/** A device that the main device sees: its address, and the network that it belongs to. */
type SeenDevice = Identity & { ip: string };

/** Returns the devices that the main device sees, by serial number. */
const readNeighbors = async ({ host, sid }: SiteNetwork): Promise<Map<string, SeenDevice>> => {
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

/** The id of the network that a device is to join; "0" while that network is being created. */
const newNetworkIdOf = ({ toNetworkId }: ConflictDevice) => `${toNetworkId || 0}`;

/** Returns what a device is told about the network that it joins. */
const newIdentityOf = (device: ConflictDevice, target: SiteNetwork): Identity => {
  const networkId = newNetworkIdOf(device);
  const hasNetwork = !belongsToNone(networkId);
  return {
    networkId,
    networkName: (hasNetwork && target.networkName) || 'default',
    groupId: '0',
    groupName: 'default',
    parentGroupId: hasNetwork ? getDefaultPgId() : '',
  };
};

const accessTo = (device: ConflictDevice, ip: string) => (isRouter(device) ? routerAt(ip) : deviceAt(ip));

/** Signs in to a device. Throws if another one has got its address. */
const signIn = async (device: ConflictDevice, ip: string, password: string) => {
  const sid = await accessTo(device, ip).open(password);
  if (!isRouter(device) && (await kestroSysinfoUrl(ip, sid)).serial_num !== device.sn) {
    throw new Error(I18n.t('domain.devUnreachable'));
  }
  return { sid, password };
};

/**
 * Signs in with the device's present password, or with that of its new network, which an earlier attempt may have set
 * already.
 */
const signInWithEither = (device: ConflictDevice, ip: string, oldPassword: string, newPassword?: string) =>
  signIn(device, ip, oldPassword || DEVICE_FACTORY_PASSWORD).catch((error) => {
    if (!newPassword || !(error instanceof WrongPassword)) throw error;
    return signIn(device, ip, newPassword).catch(() => {
      throw error;
    });
  });

/**
 * Moves a device from another network into this one (`target`), and gives it this network's password. Tries again while
 * the device doesn't answer. If that fails half-way, moves it back: with another password than this network's, nobody
 * could reach it here, and no search would find it again.
 */
const joinNetwork = async (
  device: ConflictDevice,
  seenDevice: SeenDevice,
  oldPassword: string,
  target: SiteNetwork,
) => {
  const identity = newIdentityOf(device, target);
  const isNetworkNew = belongsToNone(identity.networkId);
  const newPassword = isNetworkNew ? undefined : target.password;
  if (!isNetworkNew && !newPassword) throw new Error(I18n.t('domain.passwordUnread'));
  const access = accessTo(device, seenDevice.ip);
  const openSession = () => signInWithEither(device, seenDevice.ip, oldPassword, newPassword);

  /** Moves the device back. Throws if nobody can say in which network it is now. */
  const moveBack = async (joinError: unknown) => {
    try {
      const { sid } = await openSession();
      await access.join(sid, seenDevice);
    } catch (error) {
      console.log('it is in neither network for sure:', errorMessage(error));
      // After a wrong password, the user is asked for another one and tries again.
      if (!(joinError instanceof WrongPassword)) throw new Unanswered();
    }
  };

  let mayHaveJoined = false;
  for (let attempts = 1; ; attempts++) {
    try {
      const { sid, password } = await openSession();
      mayHaveJoined = true;
      await access.join(sid, identity);
      if (newPassword && password !== newPassword) await access.setPassword(sid, newPassword, identity);
      return;
    } catch (error) {
      const maxAttempts = mayHaveJoined ? JOIN_POLL.tries : MAX_LOGIN_TRIES;
      const isLastAttempt = attempts >= maxAttempts || error instanceof WrongPassword;
      if (isLastAttempt) {
        if (mayHaveJoined) await moveBack(error);
        throw error;
      }
      await commonDelay(JOIN_POLL.every);
    }
  }
};

/**
 * Waits until the main device sees all these devices in the network. Returns those that it doesn't see there in time.
 */
const waitForDevices = async (devices: ConflictDevice[], target: SiteNetwork) => {
  let missingDevices = devices;
  const look = async () => {
    const seenDevices = await readNeighbors(target).catch(() => new Map<string, SeenDevice>());
    missingDevices = devices.filter((device) => seenDevices.get(device.sn)?.networkId !== newNetworkIdOf(device));
  };
  if (devices.length) await poll(look, () => !missingDevices.length, JOIN_POLL);
  return missingDevices;
};

/**
 * Moves devices from another network into the one whose Wi-Fi the phone is on, then waits until its main device sees
 * them there. `password`: that of their present network. If the new network is still to be created, the devices only
 * leave the present one. Never throws: the result names the devices that haven't moved, and why.
 */
export const addOnSite = async (
  devices: ConflictDevice[],
  password: string,
  target: SiteNetwork,
): Promise<ResolveResult> => {
  const refusals: string[] = [];
  const lockedSns: string[] = [];
  const joinedDevices: ConflictDevice[] = [];
  let missingDevices: ConflictDevice[] = [];
  try {
    const seenDevices = await readNeighbors(target);
    for (const device of devices) {
      try {
        const seenDevice = seenDevices.get(device.sn);
        if (!seenDevice) {
          const needsCloud = await isSmartSwitch(target, device.sn);
          throw new Error(I18n.t(needsCloud ? 'domain.switchNeedsCloud' : 'domain.devUnreachable'));
        }
        await joinNetwork(device, seenDevice, password, target);
        joinedDevices.push(device);
      } catch (error) {
        if (error instanceof WrongPassword) lockedSns.push(device.sn);
        refusals.push(labelled(I18n.t('domain.devSn', { sn: device.sn }), errorMessage(error)));
      }
    }
    missingDevices = await waitForDevices(joinedDevices, target);
    if (missingDevices.length) refusals.push(I18n.t('domain.flowUnderProcessing'));
  } catch (error) {
    refusals.push(errorMessage(error));
  }
  if (!refusals.length) return { status: 'SUCCESS', msg: '' };
  const remainingDevices = devices.filter(
    (device) => !joinedDevices.includes(device) || missingDevices.includes(device),
  );
  return {
    status: 'ERROR',
    msg: refusals.join('\n'),
    wrongPassword: lockedSns.length > 0,
    failDevices: lockedSns.join(', '),
    left: remainingDevices.map(({ sn }) => sn),
  };
};
