import { replace } from '#/core/navigation';
import { eventRecordType } from '#/core/telemetry/eventRecords';
import type { BusinessParams } from './routes';

/**
 * Replaces the editor of a Wi-Fi or wired network by a page that shows how the devices apply the change.
 * `startSetTime`: when the devices began to apply it, in seconds. The other times are for the usage statistics.
 */
export const followChange = (params: BusinessParams, startSetTime: number) => {
  const { network, fromNimbo = true, initState, startTime, getFinalState, loadData } = params;
  replace('SmartSceneSetProcess', {
    network,
    fromNimbo,
    ...eventRecordType.smartSceneBasic,
    startTime,
    startConfTime: Date.now(),
    startSetTime,
    allDeviceList: [],
    updateData: getFinalState,
    isFirstEnter: false,
    loadData,
    workType: initState.workType,
  });
};
