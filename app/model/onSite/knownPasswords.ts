import { WrongPassword } from './deviceAccess';
import type { OnSiteNetwork } from './keepOnRecord';

/** What the network's devices may have as their password; an empty one would only count towards their lock. */
export const passwordsOf = ({ kestroPassword, triedPassword }: OnSiteNetwork): string[] => [
  ...new Set([kestroPassword, triedPassword].filter((one) => !!one) as string[]),
];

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
 * was typed before was wrong.
 */
export const openWithPassword = async <T>(
  network: OnSiteNetwork,
  open: Open<T>,
  ask: (isRefused: boolean) => Promise<string | undefined> = async () => undefined,
): Promise<{ opened: T; password: string } | undefined> => {
  const known = passwordsOf(network);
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

const refusedAt = new Map<string, Set<string>>();

/**
 * The same for what goes on by itself, again and again: nobody is asked, and what a device at that address has refused is
 * not sent there any more.
 */
export const openUnasked = async <T>(
  network: OnSiteNetwork,
  address: string,
  open: Open<T>,
): Promise<T | undefined> => {
  const refused = refusedAt.get(address) ?? new Set();
  refusedAt.set(address, refused);
  for (const password of passwordsOf(network).filter((one) => !refused.has(one))) {
    const opened = await tryToOpen(open, password);
    if (opened !== undefined) return opened;
    refused.add(password);
  }
  return undefined;
};
