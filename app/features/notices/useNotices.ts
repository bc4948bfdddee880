import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type NoticeRecord, olderThan } from './registry/NoticeRecord';
import { holdVisit, isVisited } from './registry/networkNotices';

/**
 * Returns the notices about a network, for its page. `older`: the number of older notices that are not in the list.
 * `isUnread`: some could not be read.
 */
export const useNotices = (network: NetworkRecord, fromNimbo: boolean) => {
  const { noticeList, noticesUnread } = useSelector(({ notice }: StoreState) => notice);
  const { lnid } = network;
  useEffect(() => holdVisit(lnid, fromNimbo), [lnid, fromNimbo]);
  const isCurrentNetwork = isVisited(network, fromNimbo);
  const notices = (isCurrentNetwork && (noticeList as NoticeRecord[])) || [];
  return { notices, older: olderThan(notices), isUnread: isCurrentNetwork && !!noticesUnread };
};
