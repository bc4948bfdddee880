import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { CommonCamera } from '#/components/network/CommonCamera';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { formatMac } from '#/core/helpers/mac';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { codeTarget } from '#/features/appPages';
import { type Way, WayTabs } from '#/features/createNet';
import { getNimboAllDeviceTypeMap } from '#/services/cloud/deviceTypes';

/** Serial numbers are this long. */
const isSerial = (text: string) => /^\w{13,15}$/.test(text);

/** Begins a project around a bridge that is named by its code or its serial number. */
export default function BridgeScanCode() {
  const t = I18n.t;
  useHeader({ title: t('addDevice.createNetwork') });
  const isFocused = useIsFocused();
  const [way, setWay] = useState<Way>('scan');
  /** The camera reports a code again and again. */
  const isReading = useRef(false);
  useEffect(() => {
    if (isFocused) isReading.current = false;
  }, [isFocused]);

  const read = useWrite(
    async (code: string) => codeTarget(code, await getNimboAllDeviceTypeMap()),
    [],
    (target) => {
      if (target.kind === 'legacyBridge') return replace('AddProject');
      if (target.kind === 'bridge') {
        const { mac, model, sn } = target.device;
        return replace('BridgeCreate', { m: formatMac(mac), d: model, s: sn });
      }
      const again = () => {
        isReading.current = false;
      };
      ask({
        title: t('addDevice.scanFailed'),
        message: t('netBridgeMng.codeOfNoBridge'),
        buttons: [{ text: t('common.confirm'), onPress: again }],
        cancelable: false,
      });
    },
  );
  const onCode = (code: string) => {
    if (isReading.current || !code) return;
    isReading.current = true;
    read.run(code);
  };
  return (
    <View style={styles.page}>
      <View style={styles.view}>
        {way === 'scan' ? (
          <CommonCamera
            _onBarCodeRead={({ data }) => onCode(data)}
            Extraprops={{ desc: t('netBridgeMng.putQrCodeBehind'), paused: !isFocused }}
          />
        ) : (
          <SerialForm />
        )}
      </View>
      <WayTabs value={way} onChange={setWay} />
    </View>
  );
}

function SerialForm() {
  const t = I18n.t;
  const [typed, setTyped] = useState('');
  const [isChecked, setChecked] = useState(false);
  const s = typed.trim();
  const goOn = () => {
    setChecked(true);
    if (isSerial(s)) replace('BridgeCreate', { isSnCreate: true, s });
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
          error={isChecked && !isSerial(s) ? t('addDevice.deviceSNEmpty') : undefined}
        >
          <Input value={typed} onChangeText={setTyped} autoCapitalize="characters" maxLength={20} />
        </Field>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 }, view: { flex: 1, overflow: 'hidden' } });
