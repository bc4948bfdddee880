import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { readBegun } from './begun';
import { loginNewDevice } from './newDevice';
import type { Failed } from './types';

const MAX_PASSWORDS = 4;

/**
 * The passwords that the devices on a Wi-Fi have refused. They are only tried again if the user types them, because
 * devices count the attempts.
 */
const refused = new Map<string, Set<string>>();

/**
 * Returns the typed password, followed by others that the user may have given the devices on this Wi-Fi. Without
 * `ssidName` there are no others.
 */
const passwordsFor = async (typed: string, ssidName: string) => {
  if (!ssidName) return [typed];
  const unfinished = (await readBegun()).filter(({ foundOn, newSsids = [] }) =>
    [foundOn, ...newSsids].includes(ssidName),
  );
  const isOwn = isOwnedBy(getOwner());
  const isHere = ({ mainSsid, ssidList }: NetworkRecord) =>
    mainSsid === ssidName || ssidList?.some((ssid) => ssid.ssidName === ssidName);
  const networksOfWifi = networkStore.queryNetwork({ filter: (network) => isOwn(network) && isHere(network) });
  const known = [
    ...unfinished.flatMap(({ networkMgrPwd, kestroPassword }) => [networkMgrPwd, kestroPassword]),
    ...networksOfWifi.map(({ kestroPassword }) => kestroPassword),
  ];
  const untried = known.flatMap((password) => (password && !refused.get(ssidName)?.has(password) ? password : []));
  return [...new Set([typed, ...untried])].slice(0, MAX_PASSWORDS);
};

/** Signs in with the typed password, else with one that the user has given the devices on this Wi-Fi before. */
export const openDevice = async (
  kestroAddress: string,
  typed: string,
  ssidName: string,
): Promise<{ code: 0; kestroSid: string; kestroPassword: string } | Failed> => {
  let refusal: Failed | undefined;
  const others = new Set(refused.get(ssidName));
  for (const kestroPassword of await passwordsFor(typed, ssidName)) {
    const login = await loginNewDevice(kestroAddress, kestroPassword, ssidName);
    if (!('error' in login)) {
      refused.delete(ssidName);
      return { ...login, kestroPassword };
    }
    refusal = login;
    if (login.error !== 'kestroPasswordError') break;
    refused.set(ssidName, others.add(kestroPassword));
  }
  return refusal as Failed;
};
