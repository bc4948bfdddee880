import { useEffect, useRef } from 'react';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Screen } from '#/components/screen/Screen';
import { TopologyPage } from '#/components/web/TopologyPage';
import { useWrite } from '#/core/changes/useWrite';
import { navigate, push, type ScreenProps } from '#/core/navigation';
import { eventRecords, eventRecordType } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { trackDiscovery } from './trackDiscovery';

type Props = Pick<ScreenProps<'PageTopoFind'>['route'], 'params'> & {
  /** When the user has opened the screen, in milliseconds since the epoch. */
  enterTime: number;
  /** Called when another screen opens. */
  onOver: () => void;
};

/**
 * Shows the cloud's page, which finds out how the devices are connected and asks the user whether that is right. If it
 * is, opens the page that sets up the network, otherwise the page of the network on site.
 */
export function Discovery({ params, enterTime, onOver }: Props) {
  const { network, fromNimbo = true, sceneSelected = '', isFirstEnter = false, totalDevCount = 0, opsid } = params;
  const search = useRef({ startedAt: Date.now(), retryTimes: 0 }).current;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each search
  useEffect(() => trackEvent(eventRecords.evSceneCfgAllDevOnline, { hasGw: true }, network), []);

  /** `next`: the name of the next page, for the usage statistics. */
  const end = (next: string) => {
    trackDiscovery(network, 'PAGE_TOPO', isFirstEnter, { startTime: enterTime, endTime: Date.now(), next }, true);
    onOver();
  };
  /** Opens the page that sets up the network, once it is known which device leads it. */
  const openScene = useWrite(
    async () => {
      if (!network.gwLayerDevices?.length) {
        // This updates `network` in place, and may fail only after that.
        const { success, msg } = await perpareCommonData(network, fromNimbo);
        if (!success && !network.gwLayerDevices?.length) throw new Error(msg);
      }
      return getNetworkType(network);
    },
    [],
    (masterType) => {
      push('PageSceneConfig', {
        network,
        fromNimbo: true,
        sceneSelected,
        isFirstEnter,
        masterType,
        totalDevCount,
        opsid,
        ...eventRecordType.vanloStartNet,
      });
      end('goScene');
    },
  );

  /**
   * Does what the cloud's page asks for: the user has begun a new search there, has confirmed the result, or goes on.
   */
  const handleCommand = (data: Record<string, unknown>, type: string) => {
    const { startTime = Date.now(), findDevList = [], expectDevList = [], hasFindAll } = data;
    if (type === 'devReFind') {
      const { retryTimes } = search;
      trackDiscovery(network, 'REFIND_TOPO', isFirstEnter, { startTime, retryTimes, findDevList, expectDevList });
      search.retryTimes++;
    } else if (type === 'devFindConfirm') {
      trackDiscovery(network, 'FINISH_TOPO', isFirstEnter, { startTime });
      trackEvent(eventRecords.evFindTopoUseTime, { findTopoUseTime: Date.now() - search.startedAt }, network);
    } else if (type === 'devFind' && !openScene.isBusy) {
      if (hasFindAll === true) return openScene.run();
      navigate('NetInfoDetailTabsLocal', { network, localOnly: true, fromNimbo: false });
      end('goNetInfoLocal');
    }
  };
  return (
    <Screen scroll={false}>
      <TopologyPage path="/topoFind" groupId={network.nimboGroupId} commands={{ sceneConfig: handleCommand }} />
      <LoadingModal visible={openScene.isBusy} txt={I18n.t('netInfo.loadingInfo')} />
    </Screen>
  );
}
