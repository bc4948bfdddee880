import { Urls } from '#/core/constants/Urls';
import { usePages } from '#/core/usePages';
import { type CloudRequest, cloudCall, demandList, type GroupId } from '#/services/cloud/cloudCall';
import type { DevicePage } from '../../common/devicePage';
import { deviceKey } from '../../common/useDevice';
import { askAbout } from './deviceFigures';

/** `logType`: "reboot", "upgrade", "device_intf_change"; any other means that the device went online or offline. */
export type LogEntry = { id: string | number; logType: string; logDetail: string; operateTime: number };

export type LogPath = 'getAPLog' | 'getVULog';

const getLog = cloudCall(
  (
    path: LogPath,
    sn: string,
    page: number,
    groupId: GroupId,
  ): CloudRequest<{ data: { count: number; list: LogEntry[] } }> => ({
    method: 'GET',
    route: Urls.nimboPath[path](sn, page, groupId ?? ''),
    timeout: 8000,
  }),
);

/** Reads a device's log page by page, newest entries first. */
export const useDeviceLog = (page: DevicePage, path: LogPath) =>
  usePages([...deviceKey(page), 'log', path], {
    firstPage: 1,
    // The cloud chooses the length of a page.
    size: 1,
    read: async (index) => {
      const { data } = await askAbout(page, (sn) => getLog(path, sn, index, page.network.nimboGroupId));
      return { success: true, data: demandList(data?.list), totalCount: data?.count };
    },
    idOf: ({ id }) => id,
  });
