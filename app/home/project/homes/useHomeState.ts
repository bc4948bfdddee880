import { useEffect, useRef } from 'react';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient, useRead } from '#/core/useRead';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { type HomeState, prepareHome } from './prepareHome';
import { isInCloud } from './readHomes';

export const homeBaseKey = keyOfNetwork('homeBase');
export const homeTopologyKey = keyOfNetwork('homeTopology');

/** The keys of all reads about a home begin with this. */
export const homeKey = (home: NetworkRecord, ...rest: string[]) => ['home', home.lnid, ...rest];

/** Sets the home for the other tabs, which find its router by `masterList`. */
export const setTabsHome = (home: NetworkRecord | null, state?: HomeState) => {
  const { homeCurrentNetwork = null } = store.getState().tamvelo;
  if (homeCurrentNetwork !== home) {
    store.dispatch(appActions.setHomeCurrentNetwork(home));
    store.dispatch(appActions.setHomeCurNetReState(null));
  }
  if (state?.prepared) store.dispatch(appActions.setHomeCurNetReState(state.prepared));
};

export const REFRESH_INTERVAL_MS = 60000;
const OFFLINE_REFRESH_INTERVAL_MS = 20000;

/** Reads the home's state again and again while it is on screen, and shows the result on the other tabs, too. */
export const useHomeState = (home: NetworkRecord) => {
  const key = homeKey(home, 'state');
  // Shows the state of the devices before the rest is known.
  const showDevices = () =>
    void queryClient.setQueryData<HomeState>(key, (cachedState) => ({ isReadOnly: false, ...cachedState }));
  const { lnid, onlineCount = 0, totalCount = 0 } = home;
  const state = useRead(
    key,
    () => prepareHome(home, showDevices),
    onlineCount < totalCount ? OFFLINE_REFRESH_INTERVAL_MS : REFRESH_INTERVAL_MS,
  );
  const { data, isError } = state;
  const isKnown = isInCloud(home) && (!!home.masterList || isError);
  useEffect(() => {
    if (isKnown) setTabsHome(home, data);
  }, [home, data, isKnown]);
  // The user may no longer have this home.
  useEffect(() => {
    if (isError) void syncNetworks();
  }, [isError]);
  // The map is read only once, so it is renewed when a router has come or gone.
  const shownCount = useRef(onlineCount);
  useEffect(() => {
    if (shownCount.current !== onlineCount) void queryClient.invalidateQueries({ queryKey: homeTopologyKey({ lnid }) });
    shownCount.current = onlineCount;
  }, [lnid, onlineCount]);
  return { ...state, isKnown };
};
