import { useEffect, useRef } from 'react';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { CountBlocks } from './CountBlocks';
import { communityKey, readCounts, readWarnings } from './community';
import { Warnings } from './Warnings';

/**
 * Shows a residential area: how many devices it has of each kind, and its warnings. `time`: when the page was last
 * refreshed.
 */
export default function SmartCommunity({ network, fromNimbo, time }: SceneCardProps) {
  const t = I18n.t;
  const key = communityKey(network);
  const counts = useRead([...key, 'counts'], () => readCounts(network));
  const warnings = useRead([...key, 'warnings'], () => readWarnings(network));

  const lastTime = useRef(time);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page around it was refreshed
  useEffect(() => {
    if (lastTime.current && lastTime.current !== time) void queryClient.invalidateQueries({ queryKey: key });
    lastTime.current = time;
  }, [time]);

  return (
    <>
      <Reading
        query={counts}
        loading={<Skeleton kind="block" />}
        failure={t('SmartCommunity.notRead')}
        isEmpty={({ kinds }) => kinds.every(({ total }) => !total)}
        empty={
          <Empty
            picture={<Picture source={getImage(t('imgPath.common_empty'))} style={{ width: 120 }} />}
            title={t('SmartCommunity.noDataTip1')}
            text={t('SmartCommunity.noDataTip2')}
          />
        }
      >
        {({ kinds }) => <CountBlocks network={network} fromNimbo={fromNimbo} kinds={kinds} />}
      </Reading>
      <Reading query={warnings} failure={t('utils.commonAlarmQueryFail')} isEmpty={(list) => !list.length} empty={null}>
        {(list) => <Warnings network={network} fromNimbo={fromNimbo} warnings={list} />}
      </Reading>
    </>
  );
}
