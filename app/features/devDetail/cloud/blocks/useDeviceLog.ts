import { useInfiniteQuery } from '@tanstack/react-query';
import { Urls } from '#/core/constants/Urls';
import { cloudCall, type GroupId, type Row } from '#/services/cloud/cloudCall';
import type { DevicePage } from '../../common/devicePage';
import { deviceKey } from '../../common/useDevice';
import { askAbout } from './deviceFigures';

/** `logType`: "reboot", "upgrade", "device_intf_change"; any other tells that the device came or went. */
export type LogEntry = { id: string | number; logType: string; logDetail: string; operateTime: number };

export type LogPath = 'getAPLog' | 'getVULog';

const getLog = cloudCall(
  (path: LogPath, sn: string, page: number, groupId: GroupId): Row<{ data: { count: number; list: LogEntry[] } }> => ({
    method: 'GET',
    route: Urls.nimboPath[path](sn, page, groupId ?? ''),
    timeout: 8000,
  }),
);

/** What happened to a device, newest first, page by page. */
export const useDeviceLog = (page: DevicePage, path: LogPath) => {
  const read = useInfiniteQuery({
    queryKey: [...deviceKey(page), 'log', path],
    initialPageParam: 1,
    queryFn: async ({ pageParam }) => {
      const { data } = await askAbout(page, (sn) => getLog(path, sn, pageParam, page.network.nimboGroupId));
      return { count: data?.count ?? 0, list: data?.list ?? [] };
    },
    getNextPageParam: ({ count, list }, pages) => {
      const loaded = pages.reduce((sum, one) => sum + one.list.length, 0);
      return list.length && loaded < count ? pages.length + 1 : undefined;
    },
  });
  // What happened between two pages moves entries from the one to the next.
  const entries = new Map(read.data?.pages.flatMap(({ list }) => list).map((entry) => [entry.id, entry]));
  return { ...read, entries: [...entries.values()] };
};
