import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import { type Dispatch, type SetStateAction, useContext, useEffect, useRef, useState } from 'react';
import { AlreadyTold } from '#/core/changes/AlreadyTold';
import { Canceled } from '#/core/changes/Canceled';
import { navigate, navigationRef } from '#/core/navigation';
import { type AlertButton, overlays } from '#/core/overlays';
import { reasonOf } from '#/core/reasonOf';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { noteChange, queryClient, renewCoveredReads } from '#/core/useRead';
import { keepAwake } from '#/platform/keepAwake';

/** What a screen's header says: the title often names what is changed, the subtitle the network or device. */
type HeaderTexts = { title?: string; subtitle?: string };

const readHeader = (): HeaderTexts => {
  if (!navigationRef.isReady()) return {};
  const options = navigationRef.getCurrentOptions() as { title?: string; getSubtitle?: () => string } | undefined;
  return { title: options?.title, subtitle: options?.getSubtitle?.() };
};

const MAX_AWAKE_MS = 10 * 60000;

const faultOf = (failure: unknown) => reasonOf(failure) || I18n.t('common.unknownError');

/** What a failed write may have left behind. */
type Leftover = 'halfMade' | 'unanswered';

const leftoverBy = (failure: unknown): Leftover | undefined => {
  const { isHalfMade, isUnanswered } = (failure ?? {}) as { isHalfMade?: boolean; isUnanswered?: boolean };
  if (isHalfMade) return 'halfMade';
  return isUnanswered ? 'unanswered' : undefined;
};

type Outcome<Result> = { result: Result } | { fault?: string; leftover?: Leftover };

/**
 * Runs `work`. A reply with `success: false` is a failure, as it is for reads. A cancelled question gives no `fault`,
 * nor does a failure that the user has been told.
 */
const attempt = async <Result>(work: () => Promise<Result>): Promise<Outcome<Result>> => {
  try {
    const result = await work();
    const reply = result as { success?: boolean } | undefined;
    return reply?.success === false ? { fault: faultOf(reply), leftover: leftoverBy(reply) } : { result };
  } catch (error) {
    if (error instanceof Canceled) return {};
    if (error instanceof AlreadyTold) return { leftover: leftoverBy(error.origin) };
    return { fault: faultOf(error), leftover: leftoverBy(error) };
  }
};

/** Runs `work` while the phone stays awake: asleep, it would stop in the middle. */
const attemptAwake = async <Result>(work: () => Promise<Result>): Promise<Outcome<Result>> => {
  const letSleep = keepAwake();
  // A write may wait for a user who has gone away.
  const timer = setTimeout(letSleep, MAX_AWAKE_MS);
  const outcome = await attempt(work);
  clearTimeout(timer);
  letSleep();
  return outcome;
};

/** What failed writes have left behind, by the keys of their screens. */
const leftovers = new Map<string, Leftover>();

/** Returns what the screen's last write may have left behind: a form can't call its changes lost then. */
export const leftoverOf = (screenKey: string): Leftover | undefined => leftovers.get(screenKey);

/** Notes what a failed write may have left behind, for `leftoverOf`. */
const noteLeftover = (screenKey: string, outcome: Outcome<unknown>) => {
  if ('result' in outcome) leftovers.delete(screenKey);
  else if (outcome.leftover) leftovers.set(screenKey, outcome.leftover);
};

const isSignedIn = () => !!store.getState().app.nimboAuth;

/** Returns whether the text says that the login has ended, perhaps after other words. */
const saysLoginEnded = (fault: string) =>
  ['cloudCommon.sessionNotValid', 'components.loginEnded'].some((key) => fault.includes(I18n.t(key)));

/** Whether the user is just reading the same text, such as that a network is no longer shared with him. */
const isOnScreen = (fault: string) =>
  overlays.list().some(({ entry }) => entry.kind === 'toast' && entry.text === fault);

export type SetFault = Dispatch<SetStateAction<string | undefined>>;

/** A screen that shows a write: the one that began it, or the same one opened again. */
type WaitingScreen<Result> = {
  isInFront(): boolean;
  setBusy(isBusy: boolean): void;
  setFault?: SetFault;
  onDone?(result: Result): void;
  /** Runs `onDone` when the user returns: the write ended while another screen covered this one. */
  onReturn?(): void;
};

/** The running writes, by name, or by the screen that began them. */
const runningWrites = new Map<unknown, Set<WaitingScreen<never>>>();

/**
 * Shows the error of a failed write in a dialog, unless the screen in front shows it. If the cloud has signed the user
 * out, the dialog offers him to sign in again; he doesn't have to leave the screen for it. `header`: of the screen that
 * began the write. `frontScreen`: the screen in front, if it waits for the write.
 */
const tellFault = (fault: string, { title, subtitle }: HeaderTexts, frontScreen?: WaitingScreen<never>) => {
  const mustSignIn = !isSignedIn() && saysLoginEnded(fault);
  const isShownByScreen = !!frontScreen?.setFault;
  if (!mustSignIn && (isShownByScreen || isOnScreen(fault))) return;

  const loginEnded = I18n.t('cloudCommon.sessionNotValid');
  let message = isShownByScreen ? loginEnded : fault;
  // Without the form in front, the dialog has to say that the change isn't made.
  if (!frontScreen && fault === loginEnded) message = I18n.t('components.notFinished');
  // It also has to name the device or network: the same change may have failed at another one, too.
  if (!frontScreen && subtitle) message = labelled(subtitle, message);
  const buttons: AlertButton[] = mustSignIn
    ? [
        { text: I18n.t('common.cancel'), style: 'cancel' },
        { text: I18n.t('login.goLogin'), onPress: () => navigate('Login') },
      ]
    : [{ text: I18n.t('common.confirm') }];
  overlays.show({ kind: 'alert', title, message, buttons });
};

type Options = {
  /**
   * For a write that takes long and must not run twice, such as `restart ${serialNumber}`. A screen that is opened
   * again finds such a write still busy, and gets its result.
   */
  name?: string;
  /** The screen shows the error itself, and gets it here, from its `useState`. Without this, a dialog shows it. */
  setFault?: SetFault;
};

/**
 * Gives a screen a function `run` that makes a change with `work`, and tells whether it is under way (`isBusy`);
 * presses meanwhile are ignored. The change continues if the screen closes. Afterwards, the reads whose keys begin with
 * `keys` are renewed (empty: none).
 *
 * `onDone` runs if the screen is in front, otherwise when the user returns to it (not to a tab, nor with empty `keys`).
 * It waits up to a second until what covered screens show is renewed. What must always happen belongs in `work`.
 *
 * If the change fails while its screen isn't in front, a dialog shows the error.
 */
export const useWrite = <Args extends unknown[], Result>(
  work: (...args: Args) => Promise<Result>,
  keys: readonly (string | number)[],
  onDone?: (result: Result) => void,
  { name, setFault }: Options = {},
) => {
  const navigation = useContext(NavigationContext);
  const screenKey = useContext(NavigationRouteContext)?.key ?? '';
  const [isBusy, setBusy] = useState(false);
  const screen = useRef<WaitingScreen<Result>>({ isInFront: () => false, setBusy }).current;
  screen.onDone = onDone;
  screen.setFault = setFault;
  const id = name ?? screen;

  useEffect(() => {
    screen.isInFront = () => navigation?.isFocused() !== false;
    const isRunning = runningWrites.has(id);
    runningWrites.get(id)?.add(screen);
    setBusy(isRunning);
    if (isRunning) screen.setFault?.(undefined);
    const stopListening = navigation?.addListener('focus', () => {
      const { onReturn } = screen;
      screen.onReturn = undefined;
      // Users return to a tab for something else.
      if (navigation.getState().type !== 'tab') onReturn?.();
      // The user has signed in again.
      if (isSignedIn()) screen.setFault?.((fault) => (fault && saysLoginEnded(fault) ? undefined : fault));
    });
    return () => {
      stopListening?.();
      screen.isInFront = () => false;
      runningWrites.get(id)?.delete(screen);
      leftovers.delete(screenKey);
    };
  }, [id, screen, navigation, screenKey]);

  /**
   * Runs `onDone` after a successful write: at once if one of the screens that wait for it is in front, otherwise when
   * the user returns to the first of them. In the second case it doesn't run for a write without `keys`, which has only
   * prepared something.
   */
  const finish = (
    result: Result,
    screens: Set<WaitingScreen<Result>>,
    frontScreen: WaitingScreen<Result> | undefined,
  ) => {
    // The screen that began the write gets the `onDone` of that moment: the user may have typed on since.
    const finishFor = (waitingScreen: WaitingScreen<Result>) =>
      (waitingScreen === screen ? onDone : waitingScreen.onDone)?.(result);
    if (frontScreen) {
      finishFor(frontScreen);
      return;
    }
    const [coveredScreen] = screens;
    if (coveredScreen && keys.length) coveredScreen.onReturn = () => finishFor(coveredScreen);
  };

  /**
   * Makes the change with `work`, unless it is under way already. Then tells the screens that wait for it how it ended,
   * and renews the reads that show what has changed.
   */
  const write = async (args: Args) => {
    if (runningWrites.has(id)) return;
    const screens = new Set([screen]);
    runningWrites.set(id, screens);
    setBusy(true);
    setFault?.(undefined);
    const header = readHeader();

    const outcome = await attemptAwake(() => work(...args));
    noteChange();
    // When the user leaves the form, it can't call its changes lost if some may have been made.
    noteLeftover(screenKey, outcome);
    const fault = 'result' in outcome ? undefined : outcome.fault;
    try {
      // Running reads may hold data from before the write.
      if (keys.length) await queryClient.cancelQueries({ queryKey: keys });
      // The form's own reads are renewed last: its rows would change just before it closes.
      if (keys.length && onDone && 'result' in outcome) await renewCoveredReads(keys);
      const renewal = keys.length && queryClient.invalidateQueries({ queryKey: keys });
      const frontScreen = [...screens].find((waitingScreen) => waitingScreen.isInFront());
      if ('result' in outcome) {
        finish(outcome.result, screens, frontScreen);
        // Until the reads are renewed, the screen shows old data.
        await renewal;
      } else if (fault) {
        tellFault(fault, header, frontScreen);
      }
    } finally {
      runningWrites.delete(id);
      for (const waitingScreen of screens) {
        waitingScreen.setBusy(false);
        waitingScreen.setFault?.(fault);
      }
    }
  };
  return { run: (...args: Args): void => void write(args), isBusy };
};
