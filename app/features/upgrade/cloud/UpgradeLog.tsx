import { StyleSheet, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { StatCard } from '#/components/screen/StatCard';
import { space } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import type { ScreenProps } from '#/core/navigation';
import { I18n, numberText } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { shortVersion } from '../versionLabel';
import { CardList } from './CardList';
import { CardPage } from './CardPage';
import { type JobDevice, readJob } from './readJob';
import { upgradeKey } from './useInstallation';

/** Returns a duration in its largest unit. */
const getUseTime = (milliseconds: number) => {
  const seconds = Math.max(0, Math.round(milliseconds / 1000));
  if (seconds < 60) return { useTime: seconds, unit: I18n.t('common.second') };
  if (seconds < 3600) return { useTime: Math.round(seconds / 60), unit: I18n.t('common.minute') };
  return { useTime: Math.round(seconds / 360) / 10, unit: I18n.t('common.hour') };
};

/** Says which firmware a device runs after the upgrade, or that it is still offline. */
const outcomeOf = ({ state, softwareVersion }: JobDevice) => {
  const version = shortVersion(softwareVersion);
  if (state === 'done') return version;
  return state === 'away' ? I18n.t('deviceUpdate.notBack') : I18n.t('deviceUpdate.stillOld', { version });
};

/** Shows how the network's last upgrade went: which devices run the new firmware, which don't, and how long it took. */
export default function UpgradeLog({ route }: ScreenProps<'UpgradeLog'>) {
  const { network } = route.params;
  useHeader({ title: I18n.t('upgradeNet.upgradeRecord'), subtitle: network.networkName });
  const query = useRead(upgradeKey(network, 'log'), () => readJob(network));
  return (
    <CardPage query={query} failure={I18n.t('deviceUpdate.notRead')}>
      {({ isCalledOff, startTime, finishedTime, ...job }) => {
        const devices = isCalledOff ? [] : job.devices;
        const gone = (!isCalledOff && job.gone) || [];
        const upgradedDevices = devices.filter(({ state }) => state === 'done');
        const failedDevices = devices.filter(({ state }) => state !== 'done');
        const { useTime, unit: timeUnit } = getUseTime((finishedTime ?? 0) - (startTime ?? 0));
        return (
          <CardList
            query={query}
            above={
              devices.length || gone.length ? (
                <View style={styles.figures}>
                  <StatCard label={I18n.t('upgradeNet.updateSuc')} value={upgradedDevices.length} />
                  <StatCard
                    label={I18n.t('upgradeNet.updateFail')}
                    value={failedDevices.length}
                    tone={failedDevices.length ? 'danger' : undefined}
                  />
                  {!Constant.isIntlVersion() && startTime && finishedTime ? (
                    <StatCard
                      label={I18n.t('upgradeNet.upgradeLong')}
                      value={`≈${numberText(useTime)}`}
                      note={timeUnit}
                    />
                  ) : null}
                </View>
              ) : (
                <Empty icon="lishi" title={I18n.t(isCalledOff ? 'deviceUpdate.calledOff' : 'deviceUpdate.noLog')} />
              )
            }
            cards={[
              { key: 'failed', title: I18n.t('upgradeNet.updateFail'), rows: failedDevices },
              {
                key: 'done',
                title: failedDevices.length ? I18n.t('upgradeNet.updateSuc') : undefined,
                rows: upgradedDevices,
              },
              { key: 'gone', title: I18n.t('deviceUpdate.gone'), rows: gone },
            ]}
            keyOf={({ serialNumber }) => serialNumber}
          >
            {(device) => (
              <DeviceRow device={device} notes={[device.serialNumber, !gone.includes(device) && outcomeOf(device)]} />
            )}
          </CardList>
        );
      }}
    </CardPage>
  );
}

const styles = StyleSheet.create({ figures: { flexDirection: 'row', gap: space.m } });
