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

/** What the header calls the screen in front. */
const screenTitle = () =>
  navigationRef.isReady() ? (navigationRef.getCurrentOptions() as { title?: string } | undefined)?.title : undefined;

const faultOf = (failure: unknown) => reasonOf(failure) || I18n.t('common.unknownError');

/** What a failed write may have changed all the same. */
type Left = 'halfMade' | 'unanswered';

const leftBy = (failure: unknown): Left | undefined => {
  const { isHalfMade, isUnanswered } = (failure ?? {}) as { isHalfMade?: boolean; isUnanswered?: boolean };
  if (isHalfMade) return 'halfMade';
  return isUnanswered ? 'unanswered' : undefined;
};

type Outcome<Result> = { result: Result } | { fault?: string; left?: Left };

/** A reply that says it failed is a failure, as it is for reads. What the user called off is one without words. */
const attempt = async <Result>(work: () => Promise<Result>): Promise<Outcome<Result>> => {
  try {
    const result = await work();
    const reply = result as { success?: boolean } | undefined;
    return reply?.success === false ? { fault: faultOf(reply), left: leftBy(reply) } : { result };
  } catch (error) {
    return error instanceof Canceled ? {} : { fault: faultOf(error), left: leftBy(error) };
  }
};

/** What the last writes of screens have left, by the screens' keys. */
const leftovers = new Map<string, Left>();
export const leftAt = (screenKey: string): Left | undefined => leftovers.get(screenKey);

const isSignedIn = () => !!store.getState().app.nimboAuth;

/** Many say first what could not be done. */
const isOfLogin = (fault: string) =>
  ['cloudCommon.sessionNotValid', 'components.loginEnded'].some((key) => fault.includes(I18n.t(key)));

/** Whoever has been signed out by the cloud signs in again from where he is. */
const buttonsFor = (isSignedOut: boolean): AlertButton[] =>
  isSignedOut
    ? [
        { text: I18n.t('common.cancel'), style: 'cancel' },
        { text: I18n.t('login.goLogin'), onPress: () => navigate('Login') },
      ]
    : [{ text: I18n.t('common.confirm') }];

/** A read that has begun before the write knows nothing of it. */
const renew = async (queryKey: readonly (string | number)[]) => {
  await queryClient.cancelQueries({ queryKey });
  await queryClient.invalidateQueries({ queryKey });
};

type State = { isBusy: boolean; fault?: string };

/** Where a write shows: the screen that began it, or the same one opened again. */
type Place<Result> = {
  isInFront(): boolean;
  showsFault: boolean;
  onDone?(result: Result): void;
  /** What ended while another screen covered it. */
  late?(): void;
  show(state: State): void;
};

const MAX_AWAKE_MS = 10 * 60000;

/** The writes under way, by their names or, without one, by the place that began them. */
const underWay = new Map<unknown, Set<Place<never>>>();

/**
 * The way screens write. One run at a time: what is pressed meanwhile is dropped. What has begun runs to its end, also when
 * its screen closes, and then renews the reads whose keys begin with `keys` (empty: none).
 *
 * `onDone` follows only while the screen is in front, so that a late success leads nobody away from where he is by then. Who
 * looks at another screen meanwhile finds it when he comes back, unless nothing was changed (without `keys`) or he comes back
 * to a tab. What must follow in any case belongs into `work`. A screen that takes `fault` shows it. Without that, or when it
 * is no longer in front, a dialog tells of the failure, unless the login has changed. Whoever has been signed out is asked to
 * sign in on every screen.
 *
 * `name` is for what takes its time and must not be done twice, such as `restart ${serialNumber}`. A screen that is closed
 * and opened again finds such a write still busy, and gets its end.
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
  const place = useRef<Place<Result>>({ isInFront: () => false, showsFault: false, show: setState }).current;
  place.onDone = onDone;
  const id = name ?? place;
  useEffect(() => {
    place.isInFront = () => screen?.isFocused() !== false;
    const isBusy = underWay.has(id);
    underWay.get(id)?.add(place);
    setState((now) => (now.isBusy === isBusy ? now : { isBusy }));
    const stopListening = screen?.addListener('focus', () => {
      const { late } = place;
      place.late = undefined;
      // To a tab people come back for something else.
      if (screen.getState().type !== 'tab') late?.();
      // Who has signed in again is not told to do so.
      setState((now) => (now.fault && isSignedIn() && isOfLogin(now.fault) ? { isBusy: now.isBusy } : now));
    });
    return () => {
      stopListening?.();
      place.isInFront = () => false;
      underWay.get(id)?.delete(place);
      leftovers.delete(screenKey);
    };
  }, [id, place, screen, screenKey]);

  const write = async (args: Args) => {
    if (underWay.has(id)) return;
    const places = new Set([place]);
    underWay.set(id, places);
    setState({ isBusy: true });
    const login = store.getState().app.nimboAuth;
    const title = screenTitle();
    // Asleep, a phone stands still in the midst of it. It may also wait for a user who has laid it aside.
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
      const front = [...places].find((one) => one.isInFront());
      // Who signs out himself leaves no owner.
      const hasEnded = !!login && !isSignedIn() && !!store.getState().app.owner;
      if ('result' in outcome) {
        // Where it began, the user may have typed on meanwhile.
        const end = (one: Place<Result>) => (one === place ? onDone : one.onDone)?.(outcome.result);
        if (front) end(front);
        const [covered] = front || !keys.length || !isCurrentLogin(login) ? [] : places;
        if (covered) covered.late = () => end(covered);
        // Until then the screen shows what was there before.
        await renewed;
      } else if (fault && (isCurrentLogin(login) || hasEnded)) {
        const isSignedOut = hasEnded || (!isSignedIn() && isOfLogin(fault));
        const ended = I18n.t('cloudCommon.sessionNotValid');
        // No form reminds who has left it that this is still to be done.
        const told = !front && fault === ended ? I18n.t('components.notFinished') : fault;
        const message = front?.showsFault ? ended : told;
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
      place.showsFault = true;
      return state.fault;
    },
  };
};
