import { useEffect, useRef } from 'react';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { clipboard } from '#/platform/clipboard';
import { RoomPlan } from './RoomPlan';
import { getHighDensityOverview } from './service';

const words = (key: string) => I18n.t(`HighDensityLumoOverview.${key}`);

const copyAddress = async () => {
  await clipboard.setString(Urls.nimboWeb);
  toast.success(I18n.t('diagnoise.copySuccess'));
};

/**
 * Shows a plan of the network's crowded room, with the number of slow clients at each access point. A press opens an
 * access point. Without a room, it offers the address of the website where one can be set up.
 */
export default function HighDensityLumoOverview({ network, time }: SceneCardProps) {
  const query = useRead(['densityRoom', network.lnid], () => getHighDensityOverview(network));
  const { refetch } = query;
  const shownTime = useRef(time);
  useEffect(() => {
    // The page around it was refreshed.
    if (shownTime.current && shownTime.current !== time) void refetch();
    shownTime.current = time;
  }, [time, refetch]);
  const open = (locationId: number) =>
    navigate('HighDensityLumo', { network, locationId, refresh: () => void refetch() });
  return (
    <Reading
      query={query}
      loading={<Skeleton kind="block" />}
      failure={words('couldNotRead')}
      isEmpty={({ places }) => !places.length}
      empty={
        <Empty
          icon="gaomixing"
          title={words('noDataTip1')}
          text={words('noDataTip2')}
          action={words('copyNimboUrl')}
          onAction={copyAddress}
        />
      }
    >
      {({ places, isSquare }) => (
        <Card title={words('staOverview')}>
          <RoomPlan places={places} isSquare={isSquare} onOpen={open} />
        </Card>
      )}
    </Reading>
  );
}
