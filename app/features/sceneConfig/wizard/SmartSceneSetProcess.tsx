import { getTimeStamp } from '#/core/helpers/time';
import { push as pushScreen, type ScreenProps } from '#/core/navigation';
import { eventRecordType } from '#/core/telemetry/eventRecords';
import { openProject } from '#/features/createNet';
import { PushPage } from './push/PushPage';
import { changeRules } from './push/pushRules';
import { usePush } from './push/usePush';

/**
 * Shows how the devices apply a change of a single Wi-Fi, wired network or application. Opens a page that confirms it
 * once all online devices have done so.
 */
export default function SmartSceneSetProcess({ route }: ScreenProps<'SmartSceneSetProcess'>) {
  const { network, fromNimbo = true, isFirstEnter = true, allDeviceList = [], ...params } = route.params;
  const { startSetTime, funcId, startTime, startConfTime = 0, loadData, workType, updateData } = params;
  const push = usePush(route.params, changeRules);

  /**
   * Tells the page that has started the change that the devices have applied it. Returns a function that opens the page
   * after this one.
   */
  const finish = () => {
    const endConfTime = Date.now();
    const times = { startTime, startConfTime, endConfTime, usedTimeMs: endConfTime - startConfTime };
    const costTime = getTimeStamp() - startSetTime;
    updateData?.();
    return () =>
      pushScreen('SmartSceneSetSuccess', {
        network,
        fromNimbo,
        isFirstEnter,
        loadData,
        workType,
        // Only some changes come with their times, for the usage statistics.
        ...(funcId?.includes('smartSceneBasic') && { ...eventRecordType.smartSceneBasic, ...times }),
        costTime,
        offline: push.offline,
      });
  };

  return (
    <PushPage
      network={network}
      push={push}
      devices={allDeviceList}
      onDone={finish}
      onOpenNetwork={() => openProject(network, fromNimbo)}
    />
  );
}
