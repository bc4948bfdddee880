import { useEffect, useRef } from 'react';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Tells the scene tab what has changed, so that it needn't read everything again. */
export type ApplyStatusUpdate =
  | { name: 'online_guard'; staList: StaInfo[]; isRefresh?: boolean }
  | { name: 'health'; isOpen: boolean }
  | { name: 'guest_ssid' | 'smart_home' | 'cloud_print' | 'game' | 'blacklist'; status?: boolean };

/** What the tabs do for screens that can't reach them. */
type Links = {
  /** The scene tab reads everything again. */
  _freshScence: () => void;
  updateApplyStatus: (message: ApplyStatusUpdate) => void;
  /** The first tab shows these clients. */
  staCallBack: (staList: StaInfo[]) => void;
  /** The first tab shows the home that was just set up. */
  _onCreateFresh: (network: NetworkRecord) => void;
};

const links: Partial<Links> = {};

/** Offers what a tab does, for as long as it stands. */
export const useLink = <Name extends keyof Links>(name: Name, work: Links[Name]) => {
  const latest = useRef(work);
  latest.current = work;
  useEffect(() => {
    const link = ((argument: never) => (latest.current as (argument: never) => void)(argument)) as Links[Name];
    links[name] = link;
    return () => {
      if (links[name] === link) delete links[name];
    };
  }, [name]);
};

// A tab that was never opened has nothing to bring up to date.

export const updateScenePage = () => links._freshScence?.();

export const updateScenePageGuard = (staList: StaInfo[], isRefresh: boolean) =>
  links.updateApplyStatus?.({ name: 'online_guard', staList, isRefresh });

export const updateProjectStaList = (staList: StaInfo[]) => links.staCallBack?.(staList);

export const showNewHome = (network: NetworkRecord) => links._onCreateFresh?.(network);
