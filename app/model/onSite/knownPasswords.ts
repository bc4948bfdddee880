import { settings } from '#/core/settings';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { deviceAt, WrongPassword } from './deviceAccess';
import type { OnSiteNetwork } from './keepOnRecord';

/** Returns the passwords that the network's devices may have. An empty one would only count towards their lock. */
export const passwordsOf = ({ kestroPassword, triedPassword }: OnSiteNetwork, first?: string): string[] => [
  ...new Set([first, kestroPassword, triedPassword].filter((one) => !!one) as string[]),
];

/**
 * Returns the older passwords to keep on the record once the network's devices have `taken` another one. Command-line
 * routers don't accept that, and keep an older one until their page is opened.
 */
export const withFormer = (network: OnSiteNetwork, taken?: string): Pick<OnSiteNetwork, 'formerPasswords'> => {
  const known = new Set([...passwordsOf(network), ...(network.formerPasswords ?? [])]);
  const formerPasswords = [...known].filter((one) => one !== taken).slice(0, 2);
  // Without any, the stored ones stay: they may be unreadable just now.
  return formerPasswords.length ? { formerPasswords } : {};
};

/** Whether the network has main devices at several places. They need not have the same password. */
const hasPlaces = ({ mastersInCloud = [] }: OnSiteNetwork) => mastersInCloud.length > 1;

/** Returns the passwords that the main device at this address may have. `address`: as `mainDeviceHere` returns it. */
export const mainPasswordsOf = (network: OnSiteNetwork, address: string): string[] => {
  const { passwordsTaken, formerPasswords = [] } = network;
  const known = passwordsOf(network, passwordsTaken?.[address]);
  return hasPlaces(network) ? [...new Set([...known, ...formerPasswords])] : known;
};

/** Returns what to keep on the record of the password that the main device at this address has `taken`. */
export const withTaken = (
  network: OnSiteNetwork,
  address: string,
  taken?: string,
): Pick<OnSiteNetwork, 'passwordsTaken'> => {
  const { kestroPassword, passwordsTaken } = network;
  // Without a password, the stored ones may be unreadable just now. They stay.
  if (!taken || !kestroPassword || !hasPlaces(network) || passwordsTaken?.[address] === taken) return {};
  return { passwordsTaken: { ...passwordsTaken, [address]: taken } };
};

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
 * Opens a device with a password that the network knows, else with one that the user types. Sends each password only
 * once. Returns undefined if none was right and `ask` gives no other. `isRefused` tells `ask` that the last typed
 * password was wrong. `taken`: the password that the device itself accepted last.
 */
export const openWithPassword = async <T>(
  network: OnSiteNetwork,
  open: Open<T>,
  ask: (isRefused: boolean) => Promise<string | undefined> = async () => undefined,
  taken?: string,
): Promise<{ opened: T; password: string } | undefined> => {
  const known = passwordsOf(network, taken);
  const refused = new Set<string>();
  let isAsked = false;
  const askAgain = () => {
    const isRefused = isAsked;
    isAsked = true;
    return ask(isRefused);
  };
  for (;;) {
    const password = known.shift() ?? (await askAgain());
    if (password === undefined) return undefined;
    if (refused.has(password)) continue;
    const opened = await tryToOpen(open, password);
    if (opened !== undefined) return { opened, password };
    refused.add(password);
  }
};

/** By network: the addresses of devices with the passwords that they have refused. */
const refusedIn = new Map<string, Set<string>>();

/** What the device at an address has refused. It isn't sent again, because the device counts wrong passwords. */
export const refusalsAt = ({ lnid = '' }: OnSiteNetwork, address: string) => {
  const refused = refusedIn.get(lnid) ?? new Set();
  refusedIn.set(lnid, refused);
  return {
    has: (password: string) => refused.has(`${address} ${password}`),
    add: (password: string) => void refused.add(`${address} ${password}`),
  };
};

/** Stands for the main device's address on this Wi-Fi. On another one, another network's device may answer there. */
export const mainDeviceHere = async () => `main device on ${await readCurrentSsid()}`;

const newLogin = () => ({ login: store.getState().app.nimboAuth, passwords: new Map<string, string>() });
let current: ReturnType<typeof newLogin> | undefined;

/** By network and address: passwords of single devices that the user has typed since signing in. */
const ownPasswords = () => {
  if (!current || !isCurrentLogin(current.login)) current = newLogin();
  return current.passwords;
};

/** Remembers the password that a device has accepted or was given. `openUnasked` begins with it until the login ends. */
export const rememberPassword = ({ lnid = '' }: OnSiteNetwork, address: string, password: string) => {
  ownPasswords().set(`${lnid} ${address}`, password);
  refusedIn.get(lnid)?.delete(`${address} ${password}`);
};

/** Keeps the remembered password of a device that gets another address. */
export const movePassword = (network: OnSiteNetwork, from = '', to = '') => {
  const own = ownPasswords().get(`${network.lnid ?? ''} ${from}`);
  if (own) rememberPassword(network, to, own);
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
  const own = ownPasswords().get(`${network.lnid ?? ''} ${address}`);
  for (const password of own ? [own, ...passwordsOf(network)] : passwordsOf(network)) {
    if (refusals.has(password)) continue;
    const opened = await tryToOpen(open, password);
    if (opened !== undefined) return opened;
    refusals.add(password);
  }
  return undefined;
};

/** Allows refused passwords again. A device may have got its password since, or another network's device refused it. */
export const forgetRefusals = ({ lnid = '' }: OnSiteNetwork) => void refusedIn.delete(lnid);

/** Whether the main device still accepts the network's password: a colleague may have changed it. */
export const isPasswordPresent = async ({ lnid, kestroPassword }: OnSiteNetwork): Promise<boolean> => {
  const { open } = deviceAt(settings.endpoints.kestro);
  return !!(await openUnasked({ lnid, kestroPassword }, await mainDeviceHere(), open).catch(() => undefined));
};
