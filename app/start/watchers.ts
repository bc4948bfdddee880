import { buffers, type Channel } from 'redux-saga';
import { actionChannel, call, put, spawn, take } from 'redux-saga/effects';
import { innermostRoute, type NavRoute, type NavState, reset } from '#/core/navigation';
import { type Action, appActions, getType } from '#/core/store/actions';
import { NAV_CHANGED } from '#/core/store/slices';
import { addWatcher, type Watcher } from '#/core/store/watchers';
import { normalizeRecordParams } from '#/core/telemetry/recordParams';
import { trackPage } from '#/core/telemetry/trackEvent';
import { getAllNotices } from '#/features/notices';
import { refreshPage } from './refresh';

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

type Scan = Action<{ force?: boolean; network?: { lnid?: string }; mode?: string; extraData?: unknown }>;

export function* scanNoticeSaga({ type, payload = {} }: Scan): Generator {
  const { force = true, network = null, mode = 'remote', extraData } = payload;
  console.log(type, { force, lnid: network?.lnid, mode });
  try {
    yield put(appActions.setNoticeList(yield call(getAllNotices, force, network, mode, extraData)));
  } catch (error) {
    console.log('notice scan failed', error);
  }
}

/** Scans never overlap. Of those that are asked for during another, the last one follows. */
function* watchScans(): ReturnType<Watcher> {
  const asked: Channel<Scan> = yield actionChannel(getType(appActions.scanNotice), buffers.sliding<Scan>(1));
  while (true) yield call(scanNoticeSaga, yield take(asked));
}

addWatcher(
  resetTo(appActions.resetToHome, 'HomeTabs'),
  resetTo(appActions.resetToIntroduction, 'Introduction'),
  watchRoutes,
  watchScans,
);
