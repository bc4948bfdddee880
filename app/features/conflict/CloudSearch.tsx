import { useEffect, useState } from 'react';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { type ScreenProps, setParams } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { findThroughCloud } from '#/model/conflict/findThroughCloud';

/**
 * Lets the cloud search for devices near the network that don't belong to it, and passes them to `ConflictList`, which
 * lists them. If there are none, says so.
 */
export function CloudSearch({ route }: ScreenProps<'ConflictList'>) {
  const t = I18n.t;
  const { key, name, params } = route;
  const { network } = params;
  const [openedAt] = useState(Date.now);
  const query = useRead(['devicesOutside', network.lnid, openedAt], (signal) => findThroughCloud(network, signal));
  const { data, isFetching, refetch } = query;
  useEffect(() => {
    if (data?.conflictList.length) setParams({ key, name }, data);
  }, [data, key, name]);
  return (
    <Screen>
      <Reading
        query={{ ...query, data: isFetching ? undefined : data }}
        failure={t('netInfo.nearbyFailed')}
        loading={<RunProgress needsPhone title={t('netInfo.searchingNearby')} note={t('addDevice.lookingNote')} />}
      >
        {({ conflictList, reason }) =>
          conflictList.length ? null : (
            <Empty
              icon="radar"
              title={t(reason ? 'netInfo.nearbyFailed' : 'netInfo.noneNearby')}
              text={reason || t('domain.noFindDiffDev')}
              action={t('Faq.searchAgain')}
              onAction={() => void refetch()}
            />
          )
        }
      </Reading>
    </Screen>
  );
}
