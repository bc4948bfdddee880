import { useEffect, useRef } from 'react';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient, useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type HomeState, prepareHome } from './prepareHome';

/** Every read about a home begins so. */
export const homeKey = (home: NetworkRecord, ...rest: string[]) => ['home', home.lnid, ...rest];

/** The other tabs show the same home. What they ask its router, they find by its main devices. */
const share = (home: NetworkRecord, state?: HomeState) => {
  const { homeCurrentNetwork } = store.getState().tamvelo;
  if (homeCurrentNetwork !== home) store.dispatch(appActions.setHomeCurrentNetwork(home));
  if (state?.prepared) store.dispatch(appActions.setHomeCurNetReState(state.prepared));
};

/** How soon a home whose routers aren't all online is looked at again, in milliseconds. */
const AGAIN = 20000;

/** Brings the home up to date while it is on screen. Until then its record tells how it was. */
export const useHomeState = (home: NetworkRecord) => {
  const key = homeKey(home, 'state');
  // How the devices are is shown before the rest is known.
  const showDevices = () => void queryClient.setQueryData<HomeState>(key, (known) => ({ isReadOnly: false, ...known }));
  const { lnid, onlineCount = 0, totalCount = 0 } = home;
  const state = useRead(key, () => prepareHome(home, showDevices), onlineCount < totalCount ? AGAIN : undefined);
  const { data, isError } = state;
  const isKnown = !!home.masterList || isError;
  useEffect(() => {
    if (isKnown) share(home, data);
  }, [home, data, isKnown]);
  // The map is read once. What has come or gone since belongs on it too.
  const shown = useRef(onlineCount);
  useEffect(() => {
    if (shown.current !== onlineCount) void queryClient.invalidateQueries({ queryKey: ['homeTopology', lnid] });
    shown.current = onlineCount;
  }, [lnid, onlineCount]);
  return { ...state, isKnown };
};
