import { getTimeStamp } from '#/core/helpers/time';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { trackSceneToNimbo } from '#/model/scene/config/sceneRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { DeviceLog } from '#/services/cloud/sceneConfig';

type Push = { network: NetworkRecord; startSetTime: number; confPredictSecond?: number; isFirstEnter: boolean };

/**
 * Returns functions that record for the usage statistics how the devices apply the settings that the cloud sends them.
 */
export const trackPush = ({ network, startSetTime, confPredictSecond, isFirstEnter }: Push) => {
  const codes = isFirstEnter ? { success: 0, fault: -1 } : { success: 2, fault: -2 };
  const record = (eventName: string, msg: string, data: object, code = codes.success) =>
    trackSceneToNimbo(network, { eventName, code, msg }, { ...data });
  return {
    costTime: (outcome: { isSuccess: boolean; hasGw?: boolean }) => {
      if (outcome.isSuccess) trackEvent(eventRecords.evSetSceneCfg, network.networkScene, network);
      trackEvent(
        eventRecords.evSetSceneCostTime,
        { ...outcome, costTime: getTimeStamp() - startSetTime, predictSecond: confPredictSecond },
        network,
      );
    },
    end: (hasFinish: boolean) =>
      record(
        'SCENE_SET_CONF',
        '场景化配置下发过程事件',
        { startTime: startSetTime * 1000, endTime: Date.now(), predictSecond: confPredictSecond, hasFinish },
        hasFinish ? codes.success : codes.fault,
      ),
    failed: (failedCmdList: DeviceLog[]) =>
      record('SCENE_FAIL_SET', '场景化下发失败事件', { reportTime: Date.now(), failedCmdList }, codes.fault),
    retry: (commands: DeviceLog[]) => {
      const count = (...states: DeviceLog['status'][]) =>
        commands.filter(({ status }) => states.includes(status)).length;
      record('SCENE_RETRY_SET', '场景化下发配置重试事件', {
        startTime: Date.now(),
        successCmdNum: count('SUCCESS'),
        waitingCmdNum: count('RUNNING', 'QUEUE'),
        failedCmdNum: count('FAIL'),
      });
    },
    item: ({ execTypeName, confOverview }: DeviceLog, startTime: number) =>
      record('SCENE_CONF_ITEM', '场景化配置项详情事件', {
        startTime,
        endTime: Date.now(),
        confTitle: execTypeName,
        confDetail: confOverview,
      }),
  };
};
