import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { nearbyKey } from '#/model/readKeys';
import type { FoundDevice } from '#/services/cloud/offlineDiagnosis';
import { networkIdOf } from '#/services/device/deviceNetwork';
import { findAndStoreNearby } from './diagnose';
import { FaultCard } from './FaultCard';
import type { FaultView } from './faults';
import { useSearch } from './useSearch';

/** Groups devices by fault. Those without a network have groups of their own, because they may have no fault. */
const groupsOf = (foundDevices: FoundDevice[]) => {
  const groups = new Map<string, { fault: string[]; view: FaultView; devices: FoundDevice[] }>();
  for (const device of foundDevices) {
    const view = device.networkId === '0' ? 'new' : 'nearby';
    const key = `${view} ${device.fault}`;
    const group = groups.get(key) ?? { fault: (device.fault ?? []).map(String), view, devices: [] };
    group.devices.push(device);
    groups.set(key, group);
  }
  return [...groups];
};

/**
 * Searches for devices near by, and lists those that could join the network, or that belong to it without being
 * online.
 */
export default function NetOffDevList({ route }: ScreenProps<'NetOffDevList'>) {
  const t = I18n.t;
  const { network, localOnly = false, storageKey = `nearby_${network.lnid}` } = route.params;
  useHeader({ title: t('netInfo.nearby'), subtitle: network.networkName });
  /** Adds devices to the network. On site, the main device does that. */
  const addToNetwork = (devices: FoundDevice[]) => {
    const conflictList = devices.map(({ sn, deviceCode }) => ({
      sn,
      deviceType: deviceCode ?? '',
      // In no network yet.
      networkId: '0',
      toNetworkId: networkIdOf(network),
    }));
    navigate('ConflictList', { network, conflictList, fromNimbo: false });
  };
  const nearbyQuery = useSearch(nearbyKey(network), (stopFlag) =>
    findAndStoreNearby(storageKey, network, !localOnly, stopFlag),
  );
  return (
    <Screen foot={nearbyQuery.data ? <Button onPress={nearbyQuery.refetch}>{t('Faq.searchAgain')}</Button> : undefined}>
      <Reading
        query={nearbyQuery}
        failure={t('netInfo.nearbyFailed')}
        loading={<RunProgress needsPhone title={t('netInfo.searchingNearby')} note={t('netInfo.searchTakes')} />}
        isEmpty={({ found, silentMainDevices }) => !found.length && !silentMainDevices}
        empty={<Empty icon="radar" title={t('netInfo.noneNearby')} text={t('netInfo.noneNearbyText')} />}
      >
        {({ found, silentMainDevices }) => (
          <>
            {silentMainDevices ? <Notice text={t('netInfo.mainMissing', { count: silentMainDevices })} /> : null}
            <Text role="heading" style={type.header}>
              {t('netInfo.foundNearby', { count: found.length })}
            </Text>
            {groupsOf(found).map(([key, { fault, view, devices }]) => (
              <FaultCard
                key={key}
                view={view}
                fault={fault}
                onAdd={localOnly && view === 'new' ? () => addToNetwork(devices) : undefined}
                devices={devices.map(({ sn, deviceCode }) => ({
                  serialNumber: sn,
                  productClass: deviceCode,
                  hostName: deviceCode || t('netInfo.tolvar'),
                }))}
              />
            ))}
          </>
        )}
      </Reading>
      {localOnly || nearbyQuery.isFetching ? null : (
        <Rows>
          <Row
            icon="radar"
            title={t('conflict.title')}
            note={t('conflict.searchNote')}
            onPress={() => navigate('ConflictList', { network, fromNimbo: true })}
          />
        </Rows>
      )}
    </Screen>
  );
}
