import type { ReactNode } from 'react';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { Skeleton } from '#/components/screen/Skeleton';
import { I18n } from '#/core/text/I18n';
import { useNetworkState } from '../../networkPage/networkState';
import { readAnew } from '../../networkPage/readNetwork';
import { SceneNotice } from '../../networkPage/SceneNotice';
import type { DetailWidgetProps } from '../../widgets/DetailWidgetProps';
import { DevVerifyModal } from '../../widgets/DevVerifyModal';
import { NetTopologyInfo } from '../../widgets/NetTopologyInfo';
import { PointsOffline } from '../../widgets/PointsOffline';
import { BelowDrawing } from './BelowDrawing';

type Props = DetailWidgetProps & {
  /** Null until the devices are drawn. */
  tools: ReactNode;
  asksForScene?: boolean;
  /** Stands below the tools. */
  children?: ReactNode;
};

/** Shows the topology of a network and its tools. If the devices don't answer, shows what was read last. */
export function BaseView({ tools, asksForScene, children, ...target }: Props) {
  const t = I18n.t;
  const { network, fromNimbo } = target;
  const { query, storedCounts, counts, isRestarting } = useNetworkState(network, fromNimbo);
  const { data, error, isFetching } = query;
  const retry = () => readAnew(network);
  const isOutdated = !!storedCounts && !counts && !isFetching && !isRestarting;
  return (
    <>
      <PointsOffline {...target} />
      {isOutdated ? <LateNotice text={t('NetInfoDetail.notNow')} {...recoveryAction(error, retry, fromNimbo)} /> : null}
      <Reading
        query={{ data: storedCounts ?? data, error: storedCounts ? undefined : error, isFetching, refetch: retry }}
        loading={<Skeleton kind="block" />}
        failure={t('domain.getTopoFailed')}
      >
        {() => <NetTopologyInfo {...target} />}
      </Reading>
      {fromNimbo ? <DevVerifyModal {...target} /> : null}
      {asksForScene ? <SceneNotice network={network} /> : null}
      <BelowDrawing isDrawn={!!tools}>
        {tools}
        {children}
      </BelowDrawing>
    </>
  );
}
