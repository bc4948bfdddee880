import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import { useContext, useEffect, useRef, useState } from 'react';
import { Canceled } from '#/core/changes/Canceled';
import { navigate, navigationRef } from '#/core/navigation';
import { type AlertButton, overlays } from '#/core/overlays';
import { reasonOf } from '#/core/reasonOf';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { noteChange, queryClient } from '#/core/useRead';
import { keepAwake } from '#/platform/keepAwake';

const screenTitle = () =>
  navigationRef.isReady() ? (navigationRef.getCurrentOptions() as { title?: string } | undefined)?.title : undefined;

const faultOf = (failure: unknown) => reasonOf(failure) || I18n.t('common.unknownError');

/** What a failed write may have left behind. */
type Left = 'halfMade' | 'unanswered';

const leftBy = (failure: unknown): Left | undefined => {
  const { isHalfMade, isUnanswered } = (failure ?? {}) as { isHalfMade?: boolean; isUnanswered?: boolean };
  if (isHalfMade) return 'halfMade';
  return isUnanswered ? 'unanswered' : undefined;
};

type Outcome<Result> = { result: Result } | { fault?: string; left?: Left };

/** Runs `work`. A reply with `success: false` is a failure, as it is for reads. A cancelled question gives no `fault`. */
const attempt = async <Result>(work: () => Promise<Result>): Promise<Outcome<Result>> => {
  try {
    const result = await work();
    const reply = result as { success?: boolean } | undefined;
    return reply?.success === false ? { fault: faultOf(reply), left: leftBy(reply) } : { result };
  } catch (error) {
    return error instanceof Canceled ? {} : { fault: faultOf(error), left: leftBy(error) };
  }
};

/** What failed writes have left behind, by the keys of their screens. */
const leftovers = new Map<string, Left>();
export const leftAt = (screenKey: string): Left | undefined => leftovers.get(screenKey);

const isSignedIn = () => !!store.getState().app.nimboAuth;

/** Returns whether the text says that the login has ended, perhaps after other words. */
const isOfLogin = (fault: string) =>
  ['cloudCommon.sessionNotValid', 'components.loginEnded'].some((key) => fault.includes(I18n.t(key)));

/** A user whom the cloud has signed out can sign in again without leaving the screen. */
const buttonsFor = (isSignedOut: boolean): AlertButton[] =>
  isSignedOut
    ? [
        { text: I18n.t('common.cancel'), style: 'cancel' },
        { text: I18n.t('login.goLogin'), onPress: () => navigate('Login') },
      ]
    : [{ text: I18n.t('common.confirm') }];

/** Cancels running reads first: they may hold data from before the write. */
const renew = async (queryKey: readonly (string | number)[]) => {
  await queryClient.cancelQueries({ queryKey });
  await queryClient.invalidateQueries({ queryKey });
};

type State = { isBusy: boolean; fault?: string };

/** A screen that shows a write: the one that began it, or the same one opened again. */
type WaitingScreen<Result> = {
  isInFront(): boolean;
  showsFault: boolean;
  onDone?(result: Result): void;
  /** Runs `onDone` when the user returns: the write ended while another screen covered this one. */
  onReturn?(): void;
  show(state: State): void;
};

const MAX_AWAKE_MS = 10 * 60000;

/** The running writes, by name, or by the screen that began them. */
const underWay = new Map<unknown, Set<WaitingScreen<never>>>();

/**
 * Runs a screen's write; presses meanwhile are ignored. It continues if the screen closes, and then renews the reads whose keys
 * begin with `keys` (empty: none).
 *
 * `onDone` runs if the screen is in front, otherwise when the user returns to it (not to a tab, nor with empty `keys`). What
 * must always happen belongs in `work`.
 *
 * A screen that reads `fault` must show it. For other screens, and for one that is no longer in front, a dialog shows the
 * error, unless another user has signed in since. If the cloud has signed the user out, a dialog asks him to sign in again.
 *
 * `name` is for writes that take long and must not run twice, such as `restart ${serialNumber}`. A screen that is opened again
 * finds such a write still busy, and gets its result.
 */
export const useWrite = <Args extends unknown[], Result>(
  work: (...args: Args) => Promise<Result>,
  keys: readonly (string | number)[],
  onDone?: (result: Result) => void,
  name?: string,
) => {
  const screen = useContext(NavigationContext);
  const screenKey = useContext(NavigationRouteContext)?.key ?? '';
  const [state, setState] = useState<State>({ isBusy: false });
  const waitingScreen = useRef<WaitingScreen<Result>>({
    isInFront: () => false,
    showsFault: false,
    show: setState,
  }).current;
  waitingScreen.onDone = onDone;
  const id = name ?? waitingScreen;
  useEffect(() => {
    waitingScreen.isInFront = () => screen?.isFocused() !== false;
    const isBusy = underWay.has(id);
    underWay.get(id)?.add(waitingScreen);
    setState((current) => (current.isBusy === isBusy ? current : { isBusy }));
    const stopListening = screen?.addListener('focus', () => {
      const { onReturn } = waitingScreen;
      waitingScreen.onReturn = undefined;
      // Users return to a tab for something else.
      if (screen.getState().type !== 'tab') onReturn?.();
      // Clear the sign-in error once the user has signed in again.
      setState((current) =>
        current.fault && isSignedIn() && isOfLogin(current.fault) ? { isBusy: current.isBusy } : current,
      );
    });
    return () => {
      stopListening?.();
      waitingScreen.isInFront = () => false;
      underWay.get(id)?.delete(waitingScreen);
      leftovers.delete(screenKey);
    };
  }, [id, waitingScreen, screen, screenKey]);

  const write = async (args: Args) => {
    if (underWay.has(id)) return;
    const places = new Set([waitingScreen]);
    underWay.set(id, places);
    setState({ isBusy: true });
    const login = store.getState().app.nimboAuth;
    const title = screenTitle();
    // A sleeping phone would stop in the middle of the write. The limit is for a write that waits for an absent user.
    const letSleep = keepAwake();
    const awakeTimer = setTimeout(letSleep, MAX_AWAKE_MS);
    const outcome = await attempt(() => work(...args));
    clearTimeout(awakeTimer);
    letSleep();
    noteChange();
    const { fault, left } = 'result' in outcome ? {} : outcome;
    if (left) leftovers.set(screenKey, left);
    else if ('result' in outcome) leftovers.delete(screenKey);
    try {
      const renewed = keys.length && renew(keys);
      const front = [...places].find((otherScreen) => otherScreen.isInFront());
      // Signing out clears `owner`, the end of a login doesn't.
      const hasEnded = !!login && !isSignedIn() && !!store.getState().app.owner;
      if ('result' in outcome) {
        // The screen that began the write gets the `onDone` of that moment: the user may have typed on since.
        const end = (otherScreen: WaitingScreen<Result>) =>
          (otherScreen === waitingScreen ? onDone : otherScreen.onDone)?.(outcome.result);
        if (front) end(front);
        const [covered] = front || !keys.length || !isCurrentLogin(login) ? [] : places;
        if (covered) covered.onReturn = () => end(covered);
        // Until the reads are renewed, the screen shows old data.
        await renewed;
      } else if (fault && (isCurrentLogin(login) || hasEnded)) {
        const isSignedOut = hasEnded || (!isSignedIn() && isOfLogin(fault));
        const ended = I18n.t('cloudCommon.sessionNotValid');
        // Without the form in front, the dialog has to say that the change isn't made.
        const shownFault = !front && fault === ended ? I18n.t('components.notFinished') : fault;
        const message = front?.showsFault ? ended : shownFault;
        if (isSignedOut || !front?.showsFault)
          overlays.show({ kind: 'alert', title, message, buttons: buttonsFor(isSignedOut) });
      }
    } finally {
      underWay.delete(id);
      for (const { show } of places) show({ isBusy: false, fault });
    }
  };
  return {
    run: (...args: Args): void => void write(args),
    isBusy: state.isBusy,
    get fault() {
      waitingScreen.showsFault = true;
      return state.fault;
    },
  };
};
