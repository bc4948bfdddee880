import type { ReactNode } from 'react';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { Skeleton } from '#/components/screen/Skeleton';
import { I18n } from '#/core/text/I18n';
import { ClientsNow, DevicesNow, Figures } from '../../networkPage/Figures';
import { useNetworkState } from '../../networkPage/networkState';
import { readAnew } from '../../networkPage/readNetwork';
import { SceneNotice } from '../../networkPage/SceneNotice';
import type { DetailWidgetProps } from '../../widgets/DetailWidgetProps';
import { DevVerifyModal } from '../../widgets/DevVerifyModal';
import { NetChannelInterference } from '../../widgets/NetChannelInterference';
import { NetScoreBoard } from '../../widgets/NetScoreBoard';
import { NetTopologyInfo } from '../../widgets/NetTopologyInfo';
import { PointsOffline } from '../../widgets/PointsOffline';
import { BelowDrawing } from './BelowDrawing';

type Props = DetailWidgetProps & {
  tools: ReactNode;
  asksForScene?: boolean;
};

/**
 * Shows the topology of a network, its tools, and the numbers of its clients and devices. If the devices don't answer,
 * shows what was read last.
 */
export function BaseView({ tools, asksForScene, ...target }: Props) {
  const t = I18n.t;
  const { network, fromNimbo } = target;
  const { query, storedCounts, counts, isRestarting } = useNetworkState(network, fromNimbo);
  const { data, error, isFetching } = query;
  const retry = () => readAnew(network);
  const isOutdated = !!storedCounts && !counts && !isFetching && !isRestarting;
  // The statistics come from the cloud, on site, too.
  const isInCloud = !!network.nimboGroupId;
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
      <BelowDrawing {...target}>
        {tools}
        <Figures>
          <ClientsNow {...target} />
          <DevicesNow {...target} />
          {isInCloud ? <NetScoreBoard {...target} /> : null}
          {isInCloud ? <NetChannelInterference {...target} /> : null}
        </Figures>
      </BelowDrawing>
    </>
  );
}
