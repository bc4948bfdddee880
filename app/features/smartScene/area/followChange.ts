import { replace } from '#/core/navigation';
import { eventRecordType } from '#/core/telemetry/eventRecords';
import type { BusinessParams } from './routes';

/** In place of a business's editor, shows how the devices take what it has sent. */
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
