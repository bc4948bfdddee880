import { LateNotice } from '#/components/screen/LateNotice';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useInstalling } from '#/features/upgrade';
import { layerNameOf, layerOf } from '#/model/topology/layers';
import { useNetworkState } from '../networkPage/networkState';
import type { DetailWidgetProps } from './DetailWidgetProps';

/**
 * Says how many access points are offline, with a button that opens the reasons. Those that install firmware only get a
 * note about that, so nothing is shown until it is known whether there are any (`installing`).
 */
export function PointsOffline({ network, fromNimbo }: DetailWidgetProps) {
  const { counts, isRestarting } = useNetworkState(network, fromNimbo);
  const installing = useInstalling(network, fromNimbo && !!counts?.offlineCount);
  if (isRestarting) return null;
  const missingPoints = installing?.missing?.filter(({ devMode }) => layerNameOf(devMode) === 'apLayer');
  const offlineCount = missingPoints?.length ?? layerOf(network.layers, 'apLayer').offlineCount;
  const params = fromNimbo ? ({ flag: 'FromNimbo', localOnly: false } as const) : { localOnly: true };
  return (
    <>
      {missingPoints ? (
        <LateNotice tone="primary" icon="progress-clock" text={I18n.t('deviceUpdate.upgrading')} />
      ) : null}
      {counts && installing && offlineCount ? (
        <LateNotice
          text={I18n.t('devDetail.pointsOffline', { count: offlineCount })}
          action={I18n.t('devDetail.why')}
          onAction={() => navigate('NetOffDevInfo', { network, ...params })}
        />
      ) : null}
    </>
  );
}
