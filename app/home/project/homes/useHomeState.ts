import { useEffect, useRef } from 'react';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient, useRead } from '#/core/useRead';
import { noteDone } from '#/model/devices/sentAway';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { type HomeState, prepareHome } from './prepareHome';
import { isInCloud } from './readHomes';

export const homeBaseKey = keyOfNetwork('homeBase');
export const homeTopologyKey = keyOfNetwork('homeTopology');

/** Every read about a home begins so. */
export const homeKey = (home: NetworkRecord, ...rest: string[]) => ['home', home.lnid, ...rest];

/** What the other tabs show. What they ask the home's router, they find by its main devices. */
export const share = (home: NetworkRecord | null, state?: HomeState) => {
  const { homeCurrentNetwork = null } = store.getState().tamvelo;
  if (homeCurrentNetwork !== home) {
    store.dispatch(appActions.setHomeCurrentNetwork(home));
    store.dispatch(appActions.setHomeCurNetReState(null));
  }
  if (state?.prepared) store.dispatch(appActions.setHomeCurNetReState(state.prepared));
};

/** How soon a home is looked at again, in milliseconds: sooner while not all of its routers are online. */
export const REFRESH_INTERVAL_MS = 60000;
const OFFLINE_REFRESH_INTERVAL_MS = 20000;

/** Brings the home up to date while it is on screen. Until then its record tells how it was. */
export const useHomeState = (home: NetworkRecord) => {
  const key = homeKey(home, 'state');
  // How the devices are is shown before the rest is known.
  const showDevices = () => void queryClient.setQueryData<HomeState>(key, (known) => ({ isReadOnly: false, ...known }));
  const { lnid, onlineCount = 0, totalCount = 0 } = home;
  const state = useRead(
    key,
    () => prepareHome(home, showDevices),
    onlineCount < totalCount ? OFFLINE_REFRESH_INTERVAL_MS : REFRESH_INTERVAL_MS,
  );
  const { data, isError } = state;
  const isKnown = isInCloud(home) && (!!home.masterList || isError);
  useEffect(() => {
    if (isKnown) share(home, data);
  }, [home, data, isKnown]);
  // It may be none of the user's homes any more.
  useEffect(() => {
    if (isError) void syncNetworks();
  }, [isError]);
  // The map is read once. What has come or gone since belongs on it too.
  const shown = useRef(onlineCount);
  useEffect(() => {
    if (shown.current !== onlineCount) void queryClient.invalidateQueries({ queryKey: homeTopologyKey({ lnid }) });
    if (shown.current < onlineCount && onlineCount === totalCount) noteDone(lnid, 'restarting');
    shown.current = onlineCount;
  }, [lnid, onlineCount, totalCount]);
  return { ...state, isKnown };
};
