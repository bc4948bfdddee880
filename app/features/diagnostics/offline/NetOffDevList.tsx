import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { FoundDevice } from '#/services/cloud/offlineDiagnosis';
import { findNearby } from './diagnose';
import { FaultCard } from './FaultCard';

const groupsOf = (found: FoundDevice[]) =>
  [...new Set(found.map(({ fault }) => `${fault}`))].map((fault) => ({
    fault,
    devices: found.filter((device) => `${device.fault}` === fault),
  }));

/** Devices near by that could join the network, or ought to be online in it. */
export default function NetOffDevList({ route }: ScreenProps<'NetOffDevList'>) {
  const t = I18n.t;
  const { network, localOnly = false } = route.params;
  useHeader({ title: t('netInfo.nearby'), subtitle: network.networkName });
  const read = useRead(['nearbyDevices', network.lnid], (signal) => {
    const stopFlag = {
      get stop() {
        return signal.aborted;
      },
    };
    return findNearby(network, !localOnly, stopFlag);
  });
  return (
    <Screen>
      <Reading
        read={read}
        failure={t('netInfo.nearbyFailed')}
        loading={<RunProgress goesOn={false} title={t('netInfo.searchingNearby')} note={t('netInfo.searchTakes')} />}
        isEmpty={(found) => !found.length}
        empty={<Empty icon="radar" title={t('netInfo.noneNearby')} text={t('netInfo.noneNearbyText')} />}
      >
        {(found) => (
          <>
            <Text role="heading" style={type.header}>
              {t('netInfo.foundNearby', { count: found.length })}
            </Text>
            {groupsOf(found).map(({ fault, devices }) => (
              <FaultCard
                key={fault}
                view="nearby"
                fault={fault.split(',')}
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
    </Screen>
  );
}
