import { StyleSheet, Text, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askBefore } from '#/components/overlay/askBefore';
import { IconTile } from '#/components/screen/IconTile';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import type { WeekSchedule } from '#/core/helpers/weekday';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isLookOnly, LookOnly } from '../../shared/LookOnly';
import { describeSchedule } from './describeSchedule';
import { clearAllHealth, healthKey, useHealthTimes } from './healthTimes';
import { kinds, QUIET_HOURS, type SetType, WIFI_HOURS } from './kinds';

type HoursQuery = ReturnType<typeof useHealthTimes>;

/**
 * Shows in a few words at which hours the Wi-Fi is on, or its radios are quiet. A tap opens these hours, or an
 * explanation if there are none.
 */
function Schedule({ network, setType, query }: { network: NetworkRecord; setType: SetType; query: HoursQuery }) {
  const t = I18n.t;
  const { icon, title, none } = kinds[setType];
  const open = (time?: WeekSchedule) =>
    time
      ? navigate('HealthTimeContainer', { network, setType, ruleInfo: { type: 'cycle', time } })
      : navigate('HealthModeConfigIndex', { network, type: setType });
  return (
    <Reading query={query} failure={t('healtMode.couldNotRead')} loading={<Skeleton rows={1} />}>
      {({ time }) => (
        <Rows note={time && clockNote('project', network.timezone)}>
          <Row
            title={
              <View style={styles.head}>
                <IconTile name={icon} tone={time ? 'primary' : 'neutral'} />
                <View style={styles.words}>
                  <Text style={type.name}>{t(title)}</Text>
                  {(time ? describeSchedule(time, setType) : [t(none)]).map((line) => (
                    <Text key={line} style={type.text}>
                      {line}
                    </Text>
                  ))}
                </View>
              </View>
            }
            onPress={() => open(time)}
          />
        </Rows>
      )}
    </Reading>
  );
}

/** Shows the hours at which the Wi-Fi is on, and those at which its radios are quiet. A button deletes both. */
export default function HealthModePage({ route }: ScreenProps<'HealthModePage'>) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader({ title: t('healtMode.title'), subtitle: network.networkName });
  const wifiHours = useHealthTimes(network, WIFI_HOURS);
  const quietHours = useHealthTimes(network, QUIET_HOURS);
  const scheduleCount = [wifiHours, quietHours].filter(({ data }) => data?.time).length;
  const end = useWrite(
    () => clearAllHealth(network),
    healthKey(network),
    () => toast.success(t('healtMode.clearOk')),
  );
  const askToEnd = () =>
    askBefore({ title: t('healtMode.endTitle'), message: t('healtMode.endAsk'), act: t('healtMode.end') }, () =>
      end.run(),
    );
  const refresh = () => {
    void wifiHours.refetch();
    void quietHours.refetch();
  };
  return (
    <Screen
      foot={
        scheduleCount && !isLookOnly(network) ? (
          <Button type="danger" loading={end.isBusy} onPress={askToEnd}>
            {t(scheduleCount > 1 ? 'healtMode.endAll' : 'healtMode.end')}
          </Button>
        ) : undefined
      }
      refreshing={wifiHours.isRefetching || quietHours.isRefetching}
      onRefresh={refresh}
    >
      <LookOnly network={network} />
      <Text style={type.text}>{t('healtMode.intro')}</Text>
      <Schedule network={network} setType={WIFI_HOURS} query={wifiHours} />
      <Schedule network={network} setType={QUIET_HOURS} query={quietHours} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
});
