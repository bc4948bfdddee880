import { Notice } from '#/components/screen/Notice';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useInstalling } from '#/features/upgrade';
import { layerNameOf, layerOf } from '#/model/topology/layers';
import { useNetworkState } from '../networkPage/networkState';
import type { DetailWidgetProps } from './DetailWidgetProps';

/** Says how many access points are missing, with the way to the reason, unless they are being upgraded. */
export function PointsOffline({ network, fromNimbo }: DetailWidgetProps) {
  const { counts, isRestarting } = useNetworkState(network, fromNimbo);
  const installing = useInstalling(network, fromNimbo && !!counts?.offlineCount);
  if (isRestarting) return null;
  const missing = installing?.missing?.filter(({ devMode }) => layerNameOf(devMode) === 'apLayer');
  const lost = missing?.length ?? layerOf(network.layers, 'apLayer').offlineCount;
  const way = fromNimbo ? ({ flag: 'FromNimbo', localOnly: false } as const) : { localOnly: true };
  return (
    <>
      {missing ? <Notice tone="primary" icon="progress-clock" text={I18n.t('deviceUpdate.upgrading')} /> : null}
      {counts && installing && lost ? (
        <Notice
          text={I18n.t('devDetail.pointsOffline', { count: lost })}
          action={I18n.t('devDetail.why')}
          onAction={() => navigate('NetOffDevInfo', { network, ...way })}
        />
      ) : null}
    </>
  );
}
