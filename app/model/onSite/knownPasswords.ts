import { settings } from '#/core/settings';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { deviceAt, WrongPassword } from './deviceAccess';
import type { OnSiteNetwork } from './keepOnRecord';

/** What the network's devices may have as their password; an empty one would only count towards their lock. */
export const passwordsOf = ({ kestroPassword, triedPassword }: OnSiteNetwork, first?: string): string[] => [
  ...new Set([first, kestroPassword, triedPassword].filter((one) => !!one) as string[]),
];

/**
 * What the record keeps of older ones once the network's devices have `taken` another: command-line routers don't take it, and go
 * on with one of those before until their page is opened.
 */
export const withFormer = (network: OnSiteNetwork, taken?: string): Pick<OnSiteNetwork, 'formerPasswords'> => {
  const known = new Set([...passwordsOf(network), ...(network.formerPasswords ?? [])]);
  const formerPasswords = [...known].filter((one) => one !== taken).slice(0, 2);
  // Those that can't be read right now stay.
  return formerPasswords.length ? { formerPasswords } : {};
};

type Open<T> = (password: string) => Promise<T>;

/** Undefined when the device refuses the password. */
const tryToOpen = async <T>(open: Open<T>, password: string): Promise<T | undefined> => {
  try {
    return await open(password);
  } catch (error) {
    if (error instanceof WrongPassword) return undefined;
    throw error;
  }
};

/**
 * Opens a device with a password that the network knows, else with one that the user is asked for. Each goes to the device
 * once, however often it is typed. Undefined when none was right and `ask` gives no other; `isRefused` tells it that what
 * was typed before was wrong. `taken`: what the device itself has taken last.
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

/** By network: what the devices at its addresses have refused. */
const refusedIn = new Map<string, Set<string>>();

/** What the device at that address has refused, which counts wrong passwords. */
export const refusalsAt = ({ lnid = '' }: OnSiteNetwork, address: string) => {
  const refused = refusedIn.get(lnid) ?? new Set();
  refusedIn.set(lnid, refused);
  return {
    has: (password: string) => refused.has(`${address} ${password}`),
    add: (password: string) => void refused.add(`${address} ${password}`),
  };
};

/** The address of a network's main device here. On another Wi-Fi somebody else's device answers in its place. */
export const mainDeviceHere = async () => `main device on ${await readCurrentSsid()}`;

const newLogin = () => ({ login: store.getState().app.nimboAuth, passwords: new Map<string, string>() });
let current: ReturnType<typeof newLogin> | undefined;

/** By network and address: the devices' own passwords, as this login's user typed them. */
const ownPasswords = () => {
  if (!current || !isCurrentLogin(current.login)) current = newLogin();
  return current.passwords;
};

/** What the device at that address has taken, or was given: `openUnasked` begins with it for as long as the login lasts. */
export const rememberPassword = ({ lnid = '' }: OnSiteNetwork, address: string, password: string) => {
  ownPasswords().set(`${lnid} ${address}`, password);
  refusedIn.get(lnid)?.delete(`${address} ${password}`);
};

/** The device gets another address there. */
export const movePassword = (network: OnSiteNetwork, from = '', to = '') => {
  const own = ownPasswords().get(`${network.lnid ?? ''} ${from}`);
  if (own) rememberPassword(network, to, own);
};

/**
 * The same for what goes on by itself, again and again: nobody is asked, and what a device at that address has refused is
 * not sent there any more, until the network's main device is logged in to anew or the network gets another password.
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

/** A device may have got its password only later, or another network's device refused it. */
export const forgetRefusals = ({ lnid = '' }: OnSiteNetwork) => void refusedIn.delete(lnid);

/** Whether the main device takes the network's password: a colleague may have given the devices another one. */
export const isPasswordPresent = async ({ lnid, kestroPassword }: OnSiteNetwork): Promise<boolean> => {
  const { open } = deviceAt(settings.endpoints.kestro);
  return !!(await openUnasked({ lnid, kestroPassword }, await mainDeviceHere(), open).catch(() => undefined));
};
