import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NoticeRecord } from './registry/NoticeRecord';
import { holdVisit, isVisited } from './registry/networkNotices';

/** The notices of a network's page. `isUnread`: there may be more than could be read. */
export const useNotices = (network: NetworkRecord, fromNimbo: boolean) => {
  const { noticeList, noticesUnread } = useSelector(({ notice }: StoreState) => notice);
  const { lnid } = network;
  useEffect(() => holdVisit(lnid, fromNimbo), [lnid, fromNimbo]);
  const isOwn = isVisited(network, fromNimbo);
  return { notices: (isOwn && (noticeList as NoticeRecord[])) || [], isUnread: isOwn && !!noticesUnread };
};
