import type { Validity } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { type Interface, type VpnBaseArgs, vpnBaseFault } from './checkVpnBaseArgs';
import { rootRoutes } from './goBack';
import { getAndroidNetInfoLocalErrMsg } from './localLoginError';
import { inZone } from './timezone';
import { parseTVPassword } from './tvPassword';
import { nameOf, type Weekday, weekdayEn } from './weekday';

// Unused today.

/** Checks a VPN server's address range and key, also against the device's interfaces. */
export const checkVpnBaseArgs = (args: VpnBaseArgs, interfaces: Interface[] = []): Validity => {
  const { msg = '' } = vpnBaseFault(args, interfaces) ?? {};
  return { isValid: !msg, msg };
};

/** The number of own keys; 0 for nothing. */
export const getObjLength = (value: object | null | undefined): number => Object.keys(value ?? {}).length;

/** Returns the time in milliseconds, as the start for `isTimeout`. */
export const getWebcliTime = (): number => Date.now();

export const isTimeout = (start: number, ms: number): boolean => Date.now() - start > ms;

/** How long something takes, in hours, minutes and seconds. */
export const formatMillisecond = (duration: number, unit?: string): string => {
  const seconds = Math.trunc(unit === 'second' ? duration : duration / 1000);
  if (!(seconds >= 60)) return I18n.t('utils.lessOneMin');
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  return I18n.t('utils.duration', { hours, minutes, seconds: seconds % 60 });
};

/** How many routes lie from the named one to the top, itself included; 0 when it is not open. */
export const getPopNum = (name: string): number => {
  let count = rootRoutes().length;
  let popCount = 0;
  for (const { routeName } of rootRoutes()) {
    if (routeName === name) popCount = count;
    else count--;
  }
  return popCount;
};

type TabState = { index?: number; routeName?: string; routes?: TabState[] };

/** The index of the tab on screen, or -1. */
export const getHomeTabIndex = (state: TabState | null | undefined): number => {
  const { index = 0, routeName = '', routes = [] } = state ?? {};
  if (index >= routes.length) return -1;
  return ['HomeNav', 'HomeTabs'].includes(routeName) ? index : getHomeTabIndex(routes[index]);
};

/** Whether going back leads to the tabs. */
export const _preIsHomeTab = (): boolean => {
  const routes = rootRoutes();
  return routes.length < 2 || routes.at(-2)?.routeName === 'HomeTabs';
};

const DIGITS_AND_CAPITALS = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ';

const ALL_CHARACTERS = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ';

/** Random digits and capitals; small letters too when `capitalsOnly` is given and false. For names, not for secrets. */
export const createRandomStr = (length: number, capitalsOnly: unknown = true): string => {
  const set = capitalsOnly ? DIGITS_AND_CAPITALS : ALL_CHARACTERS;
  return Array.from({ length }, () => set[Math.round(Math.random() * (set.length - 1))]).join('');
};

/** Texts need no preparation: `setLanguage` fetches those of another language. */
export const initI18n = async (): Promise<void> => {};

export const getIosNetInfoLocalErrMsg = getAndroidNetInfoLocalErrMsg;

/** Now in milliseconds, which is the same in every zone. */
export const getCurrentTimestamp = (_zone?: string | null): number => Date.now();

/** Yesterday's date in the zone as "YYYYMMDD". */
export const getDayBerfore = (zone?: string | null): string =>
  inZone(Date.now(), zone).subtract(1, 'day').format('YYYYMMDD');

export const checkTvPassword = (text: string | null | undefined): boolean => parseTVPassword(text) !== null;

/** Maps the names of the days in the current language to their keys. */
export const weekdayNameCnMap = new Proxy({} as Readonly<Record<string, Weekday | undefined>>, {
  get: (_, name) => weekdayEn.find((day) => nameOf(day) === name),
  has: (_, name) => weekdayEn.some((day) => nameOf(day) === name),
});

/** Where a banner's link opens: in a web view, as a screen of the application, or outside it. */
export const openModeObj = { webview: 'webview', local: 'local', outer: 'outer' } as const;
