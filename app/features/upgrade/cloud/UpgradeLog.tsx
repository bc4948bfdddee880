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

const outcomeOf = ({ state, softwareVersion }: JobDevice) => {
  const version = shortVersion(softwareVersion);
  if (state === 'done') return version;
  return state === 'away' ? I18n.t('deviceUpdate.notBack') : I18n.t('deviceUpdate.stillOld', { version });
};

/** The result of the network's last upgrade, by the firmware that the devices report. */
export default function UpgradeLog({ route }: ScreenProps<'UpgradeLog'>) {
  const { network } = route.params;
  useHeader({ title: I18n.t('upgradeNet.upgradeRecord'), subtitle: network.networkName });
  const query = useRead(upgradeKey(network, 'log'), () => readJob(network));
  return (
    <CardPage query={query} failure={I18n.t('deviceUpdate.notRead')}>
      {({ devices: listed, gone: left = [], isCalledOff, startTime, finishedTime }) => {
        const [devices, gone] = isCalledOff ? [[], []] : [listed, left];
        const successList = devices.filter(({ state }) => state === 'done');
        const failList = devices.filter(({ state }) => state !== 'done');
        const { useTime, unit: timeUnit } = getUseTime((finishedTime ?? 0) - (startTime ?? 0));
        return (
          <CardList
            query={query}
            above={
              devices.length || gone.length ? (
                <View style={styles.figures}>
                  <StatCard label={I18n.t('upgradeNet.updateSuc')} value={successList.length} />
                  <StatCard
                    label={I18n.t('upgradeNet.updateFail')}
                    value={failList.length}
                    tone={failList.length ? 'danger' : undefined}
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
              { key: 'failed', title: I18n.t('upgradeNet.updateFail'), rows: failList },
              {
                key: 'done',
                title: failList.length ? I18n.t('upgradeNet.updateSuc') : undefined,
                rows: successList,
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
