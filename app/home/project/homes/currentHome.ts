import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The home that was shown last. */
type LastHome = Partial<Pick<NetworkRecord, 'lnid' | 'networkName'>>;

/** Shows this home from now on. After a restart, its name appears before the homes have been read. */
export const chooseHome = ({ lnid, networkName }: NetworkRecord) =>
  store.dispatch(appActions.setLastNet({ lnid, networkName } satisfies LastHome));

/** Returns the home that was shown last, or else the first one. */
export const currentOf = (homes: NetworkRecord[], lastHome: LastHome = store.getState().app.lastNet ?? {}) =>
  homes.find(({ lnid }) => lnid === lastHome.lnid) ?? homes[0];

/**
 * Returns the home that was shown last, or else the newest, and the name of the last one. A missing home stays stored
 * as the last one, because a new home may not be in the list yet.
 */
export const useCurrentHome = (homes: NetworkRecord[]): { home?: NetworkRecord; lastName?: string } => {
  const lastHome: LastHome = useSelector(({ app }: StoreState) => app.lastNet) ?? {};
  const home = currentOf(homes, lastHome);
  const name = home?.networkName;
  const isOtherHome = lastHome.lnid && lastHome.lnid !== home?.lnid;
  useEffect(() => {
    if (home && !isOtherHome && name !== lastHome.networkName) chooseHome(home);
  }, [home, isOtherHome, name, lastHome.networkName]);
  return { home, lastName: lastHome.networkName };
};
