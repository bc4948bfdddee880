import { settings } from '#/core/settings';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { deviceAt, WrongPassword } from './deviceAccess';
import type { OnSiteNetwork } from './keepOnRecord';

/** Returns the passwords that the network's devices may have. An empty one would only count towards their lock. */
export const passwordsOf = ({ kestroPassword, triedPassword }: OnSiteNetwork, firstPassword?: string): string[] => {
  const passwords = [firstPassword, kestroPassword, triedPassword].filter((password) => !!password) as string[];
  return [...new Set(passwords)];
};

const MAX_FORMER_PASSWORDS = 2;

/**
 * Returns the passwords to keep on the network's record beside the one that its devices accept now: a command-line
 * router that missed a change may still have an older one.
 */
export const withFormerPasswords = (
  network: OnSiteNetwork,
  acceptedPassword?: string,
): Pick<OnSiteNetwork, 'formerPasswords'> => {
  const knownPasswords = new Set([...passwordsOf(network), ...(network.formerPasswords ?? [])]);
  const formerPasswords = [...knownPasswords]
    .filter((password) => password !== acceptedPassword)
    .slice(0, MAX_FORMER_PASSWORDS);
  // Without any, the stored ones stay: they may be unreadable just now.
  return formerPasswords.length ? { formerPasswords } : {};
};

/** Stands for the places where the phone hasn't logged in since. */
const ELSEWHERE = '';

/** Whether the network has main devices at several places. They need not have the same password. */
export const hasSeveralPlaces = ({ mastersInCloud = [], passwordsTaken }: OnSiteNetwork) =>
  !!passwordsTaken || mastersInCloud.length > 1;

/** Returns the passwords that the main device may have, whichever of them answers here. */
export const mainPasswordsOf = (network: OnSiteNetwork): string[] => {
  const { passwordsTaken = {}, formerPasswords = [] } = network;
  const otherPasswords = hasSeveralPlaces(network) ? [...Object.values(passwordsTaken), ...formerPasswords] : [];
  return [...new Set([...passwordsOf(network), ...otherPasswords])];
};

/**
 * Returns what to keep on the record if the network has several main devices, and this one has accepted a password.
 * Without `serialNumber`, all have got it.
 */
export const withAcceptedPassword = (
  network: OnSiteNetwork,
  acceptedPassword?: string,
  serialNumber = ELSEWHERE,
): Pick<OnSiteNetwork, 'passwordsTaken'> => {
  const { lnid = '', passwordsTaken } = network;
  // While the stored passwords can't be read, the others would be lost.
  if (!acceptedPassword || !hasSeveralPlaces(network) || !networkStore.isUnlocked({ lnid })) return {};
  if (passwordsTaken?.[serialNumber] === acceptedPassword) return {};
  return { passwordsTaken: { ...passwordsTaken, [serialNumber]: acceptedPassword } };
};

/**
 * Returns what to keep on the record when one main device gets another password: the others may still have the present
 * one.
 */
export const withReplacedPassword = (network: OnSiteNetwork): Pick<OnSiteNetwork, 'passwordsTaken'> =>
  network.passwordsTaken?.[ELSEWHERE] ? {} : withAcceptedPassword(network, network.kestroPassword);

type Open<T> = (password: string) => Promise<T>;

/** Returns undefined if the device refuses the password. */
const tryToOpen = async <T>(open: Open<T>, password: string): Promise<T | undefined> => {
  try {
    return await open(password);
  } catch (error) {
    if (error instanceof WrongPassword) return undefined;
    throw error;
  }
};

/**
 * Opens a device with a password that the phone knows for the network, else with one that the user types. Sends each
 * password only once. Returns undefined if none was right and the user types no other. `askUser`: its parameter says
 * that his last password was wrong. `lastPassword`: the one that the device itself accepted last.
 */
export const openWithPassword = async <T>(
  network: OnSiteNetwork,
  open: Open<T>,
  askUser: (isRefused: boolean) => Promise<string | undefined> = async () => undefined,
  lastPassword?: string,
): Promise<{ session: T; password: string } | undefined> => {
  const knownPasswords = passwordsOf(network, lastPassword);
  const refusedPasswords = new Set<string>();
  let hasAsked = false;
  const askWithHint = () => {
    const isRefused = hasAsked;
    hasAsked = true;
    return askUser(isRefused);
  };
  for (;;) {
    const password = knownPasswords.shift() ?? (await askWithHint());
    if (password === undefined) return undefined;
    if (refusedPasswords.has(password)) continue;
    const session = await tryToOpen(open, password);
    if (session !== undefined) return { session, password };
    refusedPasswords.add(password);
  }
};

/** By network and address: the passwords that a device has refused. */
const allRefusals = new Map<string, Map<string, Set<string>>>();

/**
 * Returns the passwords that the device at an address has refused. They aren't sent again, because the device counts
 * wrong passwords. Add new ones to this set.
 */
export const refusalsAt = ({ lnid = '' }: OnSiteNetwork, address: string): Set<string> => {
  const refusalsOfNetwork = allRefusals.get(lnid) ?? new Map<string, Set<string>>();
  const refusedPasswords = refusalsOfNetwork.get(address) ?? new Set<string>();
  allRefusals.set(lnid, refusalsOfNetwork.set(address, refusedPasswords));
  return refusedPasswords;
};

const MAIN_DEVICE = 'main device on ';

/** Stands for the main device's address on this Wi-Fi. On another one, another network's device may answer there. */
export const addressOfMainDevice = async () => `${MAIN_DEVICE}${await readCurrentSsid()}`;

const createLoginMemory = () => ({ login: store.getState().app.nimboAuth, passwords: new Map<string, string>() });
let loginMemory: ReturnType<typeof createLoginMemory> | undefined;

/** Returns, by network and address, the passwords of single devices that the user has typed since signing in. */
const typedPasswords = () => {
  if (!loginMemory || !isCurrentLogin(loginMemory.login)) loginMemory = createLoginMemory();
  return loginMemory.passwords;
};

/**
 * Remembers the password that a device has accepted or was given. `openUnasked` begins with it until the login ends.
 */
export const rememberPassword = ({ lnid = '' }: OnSiteNetwork, address: string, password: string) => {
  typedPasswords().set(`${lnid} ${address}`, password);
  refusalsAt({ lnid }, address).delete(password);
};

/** Keeps the remembered password of a device that gets another address. */
export const movePassword = (network: OnSiteNetwork, oldAddress = '', newAddress = '') => {
  const devicePassword = typedPasswords().get(`${network.lnid ?? ''} ${oldAddress}`);
  if (devicePassword) rememberPassword(network, newAddress, devicePassword);
};

/**
 * Like `openWithPassword`, for background work: never asks the user. A password that was refused at an address is not
 * sent there again until the next login at the network's main device, or until the network gets another password.
 */
export const openUnasked = async <T>(
  network: OnSiteNetwork,
  address: string,
  open: Open<T>,
): Promise<T | undefined> => {
  const refusals = refusalsAt(network, address);
  const devicePassword = typedPasswords().get(`${network.lnid ?? ''} ${address}`);
  for (const password of devicePassword ? [devicePassword, ...passwordsOf(network)] : passwordsOf(network)) {
    if (refusals.has(password)) continue;
    const session = await tryToOpen(open, password);
    if (session !== undefined) return session;
    refusals.add(password);
  }
  return undefined;
};

/**
 * Allows refused passwords again, because the devices may have got them since. A login at the main device
 * `currentAddress` says nothing about main devices at other places. Without it, the network has got a new password,
 * which they may have.
 */
export const forgetRefusals = (network: OnSiteNetwork, currentAddress?: string) => {
  const { lnid = '', kestroPassword = '' } = network;
  const refusalsOfNetwork = allRefusals.get(lnid);
  for (const [address, refusedPasswords] of refusalsOfNetwork ?? []) {
    const isElsewhere = hasSeveralPlaces(network) && address.startsWith(MAIN_DEVICE) && address !== currentAddress;
    if (!isElsewhere) refusalsOfNetwork?.delete(address);
    else if (!currentAddress) refusedPasswords.delete(kestroPassword);
  }
};

/** Whether the main device still accepts the network's password: a colleague may have changed it. */
export const isPasswordPresent = async ({ lnid, kestroPassword }: OnSiteNetwork): Promise<boolean> => {
  const { open } = deviceAt(settings.endpoints.kestro);
  return !!(await openUnasked({ lnid, kestroPassword }, await addressOfMainDevice(), open).catch(() => undefined));
};
