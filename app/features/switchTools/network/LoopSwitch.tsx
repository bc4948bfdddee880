import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { type } from '#/components/theme';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { LoopReading } from './LoopReading';
import { LoopRows } from './LoopRows';
import { showInScene } from './showInScene';
import { useLoopSwitches } from './useLoopSwitches';

/**
 * Lists the switches of a network, and lets the user turn loop prevention on or off at each of them. While it is off
 * somewhere, a button turns it on at all of them. Who may only look at the project sees a note instead (`lookOnly`).
 */
export default function LoopSwitch({ route }: ScreenProps<'LoopSwitch'>) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  useHeader({ title: t('toolkit.loopState'), subtitle: network.networkName });
  const loops = useLoopSwitches(route.params, fromNimbo, (isOn) => showInScene(network, isOn));
  const { query, isRead, eligible, set, isBusy, lookOnly } = loops;
  const unguardedSwitches = eligible.filter(({ enable }) => !enable);
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        lookOnly ??
        (isRead && unguardedSwitches.length ? (
          <Button type="primary" loading={isBusy} onPress={() => set(unguardedSwitches, true, true)}>
            {t('NetDevLoopSwitch.oneClickOpen')}
          </Button>
        ) : undefined)
      }
    >
      <LoopReading query={query} isRead={isRead}>
        <Card title={t('NetDevLoopSwitch.preventLoop')}>
          <Text style={type.text}>{t('NetDevLoopSwitch.preventLoopTip')}</Text>
        </Card>
        <LoopRows {...loops} />
        {isRead ? null : <Skeleton />}
        {isBusy ? <Text style={styles.busy}>{t('NetDevLoopSwitch.loopConfiging')}</Text> : null}
      </LoopReading>
    </Screen>
  );
}

const styles = StyleSheet.create({ busy: { ...type.note, textAlign: 'center' } });
