import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { switchWifiAndReadSsid } from '#/services/device/phoneWifi';
import type { SelfCheckItem } from './selfCheck';
import { useSelfCheck } from './useSelfCheck';

function Mark({ result }: { result: string }) {
  if (result === 'checking') return <ActivityIndicator />;
  return result === 'ok' ? (
    <StatusBadge text={I18n.t('deviceCheck.passed')} tone="success" />
  ) : (
    <StatusBadge text={I18n.t('deviceCheck.notPassed')} tone="warning" />
  );
}

/** Shows one fault that the check has found, with its reason and advice. */
function Finding({ name, error, reason, advice }: SelfCheckItem) {
  const lines = [
    ['deviceCheck.issue', error],
    ['deviceCheck.reason', reason],
    ['deviceCheck.tip', advice],
  ] as const;
  return (
    <Card title={name} badge={<Mark result="error" />}>
      {lines.map(([label, text]) =>
        text ? (
          <View key={label} style={styles.line}>
            <Text style={type.note}>{I18n.t(label)}</Text>
            <Text style={type.text}>{text}</Text>
          </View>
        ) : null,
      )}
    </Card>
  );
}

/**
 * Runs the self-check of the network's main device, then shows each fault with its reason and advice, and what is all
 * right. If the phone isn't on the device's Wi-Fi, asks the user to join it.
 */
export default function DeviceCheck({ route }: ScreenProps<'DeviceCheck'>) {
  const t = I18n.t;
  const { SSID, onLines } = route.params;
  const { percent, items, isRunning, isOffWifi, fault, run } = useSelfCheck(route.params);
  useHeader({ title: t(isRunning || isOffWifi ? 'deviceCheck.title' : 'deviceCheck.result'), subtitle: SSID });
  const join = useWrite(switchWifiAndReadSsid, [], () => void run());

  if (isOffWifi) {
    return (
      <Screen>
        <Empty
          icon="wifi-off"
          title={t('deviceCheck.offWifi', { name: SSID })}
          text={t('deviceCheck.offWifiText')}
          action={t('createNet2.goForConnect')}
          onAction={() => join.run()}
        />
      </Screen>
    );
  }
  const faultyItems = items.filter(({ result }) => result !== 'ok' && result !== 'checking');
  const otherItems = isRunning ? items : items.filter((item) => !faultyItems.includes(item));
  const list = otherItems.length ? (
    <Rows title={isRunning ? undefined : t('deviceCheck.allRight')}>
      {otherItems.map(({ checkType, name, result }) => (
        <Row key={checkType} title={name} right={<Mark result={result} />} />
      ))}
    </Rows>
  ) : null;
  if (isRunning) {
    return (
      <Screen>
        <RunProgress needsPhone percent={percent} title={t('deviceCheck.text1')} note={t('deviceCheck.stay')} />
        {list}
      </Screen>
    );
  }
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => void run()}>
          {t('deviceCheck.text3')}
        </Button>
      }
    >
      {items.length ? null : <Failure title={t('deviceCheck.notChecked')} message={fault} />}
      {fault && items.length ? <Notice tone="danger" text={fault} /> : null}
      {faultyItems.length || !items.length ? null : <Notice tone="success" text={t('deviceCheck.nothingWrong')} />}
      {faultyItems.map((item) => (
        <Finding key={item.checkType} {...item} />
      ))}
      {faultyItems.length && onLines ? (
        <Rows>
          <Row title={t('createNet.networkType')} onPress={onLines} />
        </Rows>
      ) : null}
      {list}
      <Button type="text" onPress={() => navigate('NetHighSetting')}>
        {t('deviceCheck.text2')}
      </Button>
    </Screen>
  );
}

const styles = StyleSheet.create({ line: { gap: space.xs } });
