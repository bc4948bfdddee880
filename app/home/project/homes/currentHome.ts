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
export const currentOf = (homes: NetworkRecord[], last: LastHome = store.getState().app.lastNet ?? {}) =>
  homes.find(({ lnid }) => lnid === last.lnid) ?? homes[0];

/**
 * The home that was shown last, or else the newest. A missing one stays stored, because a new home may not be in the list yet.
 */
export const useCurrentHome = (homes: NetworkRecord[]): { home?: NetworkRecord; lastName?: string } => {
  const last: LastHome = useSelector(({ app }: StoreState) => app.lastNet) ?? {};
  const home = currentOf(homes, last);
  const name = home?.networkName;
  const isOther = last.lnid && last.lnid !== home?.lnid;
  useEffect(() => {
    if (home && !isOther && name !== last.networkName) chooseHome(home);
  }, [home, isOther, name, last.networkName]);
  return { home, lastName: last.networkName };
};
