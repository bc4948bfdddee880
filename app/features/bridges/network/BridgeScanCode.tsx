import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { formatMac } from '#/core/helpers/mac';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { codeTarget } from '#/features/appPages';
import { type Way, WayTabs } from '#/features/createNet';
import type { DeviceType } from '#/services/cloud/deviceTypes';
import { BridgeScanner } from './BridgeScanner';

const isSerial = (text: string) => /^\w{13,15}$/.test(text);

/** Returns what to open for a scanned code, or undefined if it is no bridge's. */
const openerFor = (code: string, types: Record<string, DeviceType>) => {
  const target = codeTarget(code, types);
  if (target.kind === 'legacyBridge') return () => replace('AddProject');
  if (target.kind !== 'bridge') return undefined;
  const { mac, model, sn } = target.device;
  return () => replace('BridgeCreate', { m: formatMac(mac), d: model, s: sn });
};

/** Starts a project with a bridge, found by its code or its serial number. */
export default function BridgeScanCode() {
  const t = I18n.t;
  useHeader({ title: t('addDevice.createNetwork') });
  const [way, setWay] = useState<Way>('scan');
  return (
    <View style={styles.page}>
      <View style={styles.view}>{way === 'scan' ? <BridgeScanner openerFor={openerFor} /> : <SerialForm />}</View>
      <WayTabs value={way} onChange={setWay} />
    </View>
  );
}

/** Asks for the serial number of a wireless bridge, and leads on to its Wi-Fi. */
function SerialForm() {
  const t = I18n.t;
  const [typedText, setTypedText] = useState('');
  const [isChecked, setChecked] = useState(false);
  const serial = typedText.trim();
  const goOn = () => {
    setChecked(true);
    if (isSerial(serial)) replace('BridgeCreate', { isSnCreate: true, s: serial });
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={goOn}>
          {t('common.next')}
        </Button>
      }
    >
      <Card>
        <Field
          label={t('addDevice.sn')}
          help={t('addDevice.snHelp')}
          error={isChecked && !isSerial(serial) ? t('addDevice.deviceSNEmpty') : undefined}
        >
          <Input value={typedText} onChangeText={setTypedText} autoCapitalize="characters" maxLength={20} />
        </Field>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 }, view: { flex: 1, overflow: 'hidden' } });
