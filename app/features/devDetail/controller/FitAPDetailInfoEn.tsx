import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { formatMac } from '#/core/helpers/mac';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { ConnectivityTimeline, InfoFields } from '../cloud';
import { deviceKey } from '../common/useDevice';
import { readPoint, recordOf } from './fitPoint';
import { StaRow } from './StaRow';

/** An access point that a controller manages, as that one tells of it. What can be done with it is done there. */
export default function FitAPDetailInfoEn({ route }: ScreenProps<'FitAPDetailInfoEn'>) {
  const t = I18n.t;
  const { network, item } = route.params;
  const page = { ...route.params, fromNimbo: true };
  const key = deviceKey(page);
  const read = useRead([...key, 'behind'], () => readPoint(network, item.mac ?? ''));
  const point = recordOf(read.data?.point ?? item);
  useHeader({
    title: transformDeviceInfo(point, true).devname,
    subtitle: network.networkName,
    right: {
      label: t('components.refresh'),
      icon: 'shuaxin',
      onPress: () => void queryClient.invalidateQueries({ queryKey: key }),
    },
  });
  const facts = [
    { label: 'IP', value: point.localIp },
    { label: 'MAC', value: formatMac(point.mac ?? '').toUpperCase() },
    { label: t('devDetailIntl.sn'), value: point.serialNumber },
    { label: t('devDetailIntl.firmware'), value: point.softwareVersion },
  ];
  return (
    <Screen refreshing={read.isRefetching} onRefresh={() => void read.refetch()}>
      <Rows>
        <DeviceRow device={point} notes={[t('devDetailIntl.managedPoint')]} />
      </Rows>
      <Card title={t('devDetailIntl.deviceBasicInfo')}>
        <InfoFields fields={facts} />
      </Card>
      <ConnectivityTimeline page={page} isOnline={point.onlineStatus === 'ON'} />
      <Reading
        read={read}
        failure={t('netInfo.clientsNotRead')}
        isEmpty={({ clients }) => !clients.length}
        empty={<Empty icon="account-multiple" title={t('netInfo.noClients')} />}
      >
        {({ clients }) => (
          <Rows title={`${t('devDetailIntl.sta')} (${clients.length})`}>
            {clients.map((client) => (
              <StaRow key={client.mac} client={client} isAtPoint />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
