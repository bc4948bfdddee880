import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { loginNewDevice } from './newDevice';
import type { FailedDiscovery } from './types';
import { readUnfinishedProjects } from './unfinishedProjects';

const MAX_PASSWORDS = 4;

/**
 * The passwords that the devices on a Wi-Fi have refused. They are only tried again if the user types them, because
 * devices count the attempts.
 */
const refusedPasswords = new Map<string, Set<string>>();

/**
 * Returns the passwords to try at the device whose Wi-Fi the phone is on: the typed one, followed by others that the
 * user has used on this Wi-Fi before. Leaves out those that were refused there. Without `ssidName` there are no others.
 */
const passwordsFor = async (typedPassword: string, ssidName: string) => {
  if (!ssidName) return [typedPassword];
  const projectsOfWifi = (await readUnfinishedProjects()).filter(({ foundOn, newSsids = [] }) =>
    [foundOn, ...newSsids].includes(ssidName),
  );
  const isOwn = isOwnedBy(getOwner());
  const hasWifi = ({ mainSsid, ssidList }: NetworkRecord) =>
    mainSsid === ssidName || ssidList?.some((ssid) => ssid.ssidName === ssidName);
  const networksOfWifi = networkStore.queryNetwork({ filter: (network) => isOwn(network) && hasWifi(network) });
  const knownPasswords = [
    ...projectsOfWifi.flatMap(({ networkMgrPwd, kestroPassword }) => [networkMgrPwd, kestroPassword]),
    ...networksOfWifi.map(({ kestroPassword }) => kestroPassword),
  ].filter((password): password is string => !!password);
  const usefulPasswords = knownPasswords.filter((password) => !refusedPasswords.get(ssidName)?.has(password));
  return [...new Set([typedPassword, ...usefulPasswords])].slice(0, MAX_PASSWORDS);
};

/**
 * Signs in to the device whose Wi-Fi the phone is on, with the typed password, else with one that the user has used on
 * this Wi-Fi before. Returns the session and the password, or the last failure.
 */
export const openDevice = async (
  kestroAddress: string,
  typedPassword: string,
  ssidName: string,
): Promise<{ code: 0; kestroSid: string; kestroPassword: string } | FailedDiscovery> => {
  let failure: FailedDiscovery | undefined;
  const refusedOnWifi = new Set(refusedPasswords.get(ssidName));
  for (const kestroPassword of await passwordsFor(typedPassword, ssidName)) {
    const login = await loginNewDevice(kestroAddress, kestroPassword, ssidName);
    if (!('error' in login)) {
      refusedPasswords.delete(ssidName);
      return { ...login, kestroPassword };
    }
    failure = login;
    if (login.error !== 'kestroPasswordError') break;
    refusedPasswords.set(ssidName, refusedOnWifi.add(kestroPassword));
  }
  return failure as FailedDiscovery;
};
