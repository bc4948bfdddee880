import { closeTop } from '#/components/overlay/closeTop';
import { plainScreens, screensFor } from '#/components/web/requests/plainScreens';
import { toast } from '#/core/helpers/toast';
import { currentNav, navigateByName, push } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { askToSignIn } from '#/features/userCenter';
import { canOpenLink, openLink } from '#/platform/links';
import { isCloudAddress, isWebAddress } from '#/services/cloud/cloudAddress';
import { getSession } from '#/services/cloud/pageSession';
import { setBadge } from './pushClient';

/** What the sender has attached: it can't be trusted. */
export type PushMessage = {
  /** "local": a screen of the application; "outer": a page outside of it; "webview": a page inside. */
  openMode?: unknown;
  /** The screen's name, or the page's address. */
  pageName?: unknown;
  title?: unknown;
};

const CHECK_MS = 500;

let initFinished = false;
let pendingMessage: PushMessage | undefined;
let pendingTimer: ReturnType<typeof setInterval> | undefined;
/**
 * How far the user is with the login that the waiting message needs: undefined before he is asked to sign in, then
 * "asked", and "loginOpened" once he has opened the login.
 */
let signInState: 'asked' | 'loginOpened' | undefined;

/** The home page is ready: from now on, messages can open screens. */
export const setGlobleInitFinish = () => {
  initFinished = true;
};

/** Adds the login to addresses of the cloud, also to empty fields for it, as in "?userFlag=". */
const withLogin = (address: string): string => {
  if (!isCloudAddress(address)) return address;
  const { userFlag, account, key } = getSession();
  return Object.entries({ userFlag, accountId: account, accessKey: key }).reduce((url, [name, value]) => {
    if (!value && url.includes(`${name}=`)) return url;
    return `${url}${url.includes('?') ? '&' : '?'}${name}=${encodeURIComponent(value)}`;
  }, address);
};

const openOutside = async (url: string) => {
  try {
    if (await canOpenLink(url)) await openLink(url);
  } catch {
    // No application on the phone opens it.
  }
};

/** Cancels the questions on the screen, as the back button does. */
const closeDialogs = () => {
  // Closing a window also closes the sheets that it has opened.
  for (const { id, entry } of overlays.list()) if (entry.kind === 'element' && !entry.onBack) overlays.close(id);
  // Each closed question may be followed by another that has waited.
  for (const _ of overlays.list()) {
    const top = overlays.shown().findLast(({ entry }) => entry.kind !== 'toast')?.entry;
    if (top?.kind === 'alert' || top?.kind === 'password') closeTop();
  }
};

/**
 * Opens what a push message names: a screen of the application, or a web page inside or outside of it. Only screens in
 * `plainScreens` can be opened. Web pages of the cloud get the user's login.
 */
export const navigateByPushMessage = (message?: PushMessage): void => {
  trackEvent(eventRecords.receiveSystemMessage, message);
  if (!message) return;
  const { openMode, pageName, title } = message;
  if (openMode === 'local') {
    const isKnown = plainScreens.has(pageName);
    if (isKnown) closeDialogs();
    const isOpen = isKnown && screensFor(`${pageName}`).some((name) => navigateByName(name));
    if (!isOpen) toast.show(I18n.t('notice.noSuchPage'), 3000);
  } else if (!isWebAddress(pageName)) console.log('a push message leads nowhere', openMode);
  else if (openMode === 'outer') void openOutside(withLogin(pageName));
  else if (openMode === 'webview') {
    closeDialogs();
    push('OvraViewCommon', {
      title: typeof title === 'string' ? title : I18n.t('home2.newInfo'),
      key: 'msg',
      url: withLogin(pageName),
    });
  }
};

/** Returns whether the message can be opened now: its screen needs no login, or the user is signed in. */
const isLoginSufficient = ({ openMode, pageName }: PushMessage) => {
  const needsLogin = openMode === 'local' && !!plainScreens.get(pageName);
  return !needsLogin || !!store.getState().app.nimboAuth?.key;
};

const isHomeInFront = () => {
  const nav = currentNav();
  return nav?.routes[nav.index]?.routeName === 'HomeTabs';
};

/** Whether the login is open, or a page that was opened from it. */
const isAtLogin = () => !!currentNav()?.routes.some(({ routeName }) => /^(Home)?Login$/.test(routeName));

const forgetMessage = () => {
  clearInterval(pendingTimer);
  pendingTimer = pendingMessage = signInState = undefined;
};

/**
 * Opens the push message that the user has pressed as soon as the application is ready for it; called again and again
 * until then. If the message's screen needs a login, asks the user once to sign in, waits while the login is open, and
 * forgets the message if he leaves the login without signing in.
 */
const openPendingMessage = () => {
  if (!pendingMessage || !initFinished) return;
  if (isAtLogin()) {
    if (signInState) signInState = 'loginOpened';
  } else if (isLoginSufficient(pendingMessage)) {
    // At the start, the home page replaces whatever was opened before. After a login, another screen may be in front.
    if (!signInState && !isHomeInFront()) return;
    const message = pendingMessage;
    forgetMessage();
    navigateByPushMessage(message);
  } else if (signInState === 'loginOpened') {
    // The user came back without a login. Another user may sign in later.
    forgetMessage();
  } else if (!signInState) {
    signInState = 'asked';
    askToSignIn('notice.signInToOpen', undefined, forgetMessage);
  }
};

/** Opens a push message once the home page is ready and, if necessary, the user has signed in. */
export const openPushMessage = (message: PushMessage): void => {
  setBadge();
  // Android may have closed the window, and opens a new one for this message.
  if (initFinished && currentNav() && isLoginSufficient(message)) {
    navigateByPushMessage(message);
    return;
  }
  // Of several messages opened before the application was ready, the first one is shown.
  if (!pendingMessage || initFinished) {
    pendingMessage = message;
    signInState = undefined;
  }
  pendingTimer ??= setInterval(openPendingMessage, CHECK_MS);
};
