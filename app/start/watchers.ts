import { call, spawn, take } from 'redux-saga/effects';
import { Constant } from '#/core/constants/Constant';
import { waitForDrawing } from '#/core/helpers/time';
import { innermostRoute, type NavRoute, type NavState, reset } from '#/core/navigation';
import { type Action, appActions, getType } from '#/core/store/actions';
import { NAV_CHANGED } from '#/core/store/slices';
import { addWatcher, type Watcher } from '#/core/store/watchers';
import { normalizeRecordParams } from '#/core/telemetry/recordParams';
import { trackPage } from '#/core/telemetry/trackEvent';
import type { readNotices } from '#/features/notices';
import { fetchHome } from '#/features/projectHome';

type NavChange = Action<{ state: NavState; cause?: { type: string; payload?: { params?: object } } }>;

const resetTo = (action: (typeof appActions)['resetToHome'], routeName: 'HomeTabs' | 'Introduction'): Watcher =>
  function* () {
    while (true) {
      yield take(getType(action));
      yield call(reset, [{ routeName }]);
    }
  };

/** Called once for each change of the navigation, with the innermost routes before and after it. */
export const onRouteChange = async (previous: NavRoute | undefined, current: NavRoute | undefined, params?: object) => {
  if (current && previous?.routeName !== current.routeName) {
    const first = { interval: 0, next: 'unknown', last: 'first' };
    trackPage(current.routeName, previous ? normalizeRecordParams(params ?? {}) : first);
  }
  // Fetch the home screen while the user types his password.
  if (current?.routeName === 'Login' && !Constant.isHomeApp()) void fetchHome();
  // What the press has opened is drawn first: each request costs a slow phone some time.
  await waitForDrawing();
  const { refreshPage } = await import('./refresh');
  await refreshPage(current?.routeName);
};

function* watchRoutes(): ReturnType<Watcher> {
  let previous: NavRoute | undefined;
  while (true) {
    const { payload }: NavChange = yield take(NAV_CHANGED);
    const current = innermostRoute(payload?.state);
    yield spawn(onRouteChange, previous, current, payload?.cause?.payload?.params);
    previous = current;
  }
}

type Scan = Action<{
  force?: boolean;
  network?: Parameters<typeof readNotices>[1];
  mode?: string;
  extraData?: Parameters<typeof readNotices>[3];
}>;

export function* scanNoticeSaga({ type, payload = {} }: Scan): Generator {
  // Without a network, the scan is for the one in front, on site or through the cloud as it was opened.
  const { force = true, network, mode = network ? 'remote' : undefined, extraData } = payload;
  console.log(type, { force, lnid: network?.lnid, mode });
  try {
    const notices: { readNotices: typeof readNotices } = yield import('#/features/notices');
    yield call(notices.readNotices, force, network, mode, extraData);
  } catch (error) {
    console.log('notice scan failed', error);
  }
}

/** Scans run at the same time. The notices of a slow network don't appear on another one. */
function* watchScans(): ReturnType<Watcher> {
  while (true) yield spawn(scanNoticeSaga, yield take(getType(appActions.scanNotice)));
}

addWatcher(
  resetTo(appActions.resetToHome, 'HomeTabs'),
  resetTo(appActions.resetToIntroduction, 'Introduction'),
  watchRoutes,
  watchScans,
);
