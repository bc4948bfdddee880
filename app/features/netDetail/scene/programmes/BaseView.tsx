import type { ReactNode } from 'react';
import { Notice } from '#/components/screen/Notice';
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

type Props = DetailWidgetProps & {
  tools: ReactNode;
  asksForScene?: boolean;
};

/** A network's devices and clients. */
export function BaseView({ tools, asksForScene, ...given }: Props) {
  const t = I18n.t;
  const { network, fromNimbo } = given;
  const { query, known, counts, isRestarting } = useNetworkState(network, fromNimbo);
  const { data, error, isFetching } = query;
  const retry = () => readAnew(network);
  const isUnknown = !!known && !counts && !isFetching && !isRestarting;
  // The statistics come from the cloud, on site, too.
  const isInCloud = !!network.nimboGroupId;
  return (
    <>
      <PointsOffline {...given} />
      {isUnknown ? <Notice text={t('NetInfoDetail.notNow')} {...recoveryAction(error, retry, fromNimbo)} /> : null}
      <Reading
        query={{ data: known ?? data, error: known ? undefined : error, isFetching, refetch: retry }}
        loading={<Skeleton kind="block" />}
        failure={t('domain.getTopoFailed')}
      >
        {() => <NetTopologyInfo {...given} />}
      </Reading>
      {tools}
      {fromNimbo ? <DevVerifyModal {...given} /> : null}
      {asksForScene ? <SceneNotice network={network} /> : null}
      <Figures>
        <ClientsNow {...given} />
        <DevicesNow {...given} />
        {isInCloud ? <NetScoreBoard {...given} /> : null}
        {isInCloud ? <NetChannelInterference {...given} /> : null}
      </Figures>
    </>
  );
}
