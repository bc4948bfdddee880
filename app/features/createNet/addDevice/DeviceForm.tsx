import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { macText } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { checkEntry, kindLabel, type NewDevice, needsPassword, noDevice, typedKinds } from './NewDevice';

type Props = {
  /** Without a scanned device, everything is typed. */
  scannedDevice?: NewDevice;
  /** The device begins a new project. */
  isNewProject: boolean;
  isBusy: boolean;
  onAdd: (device: NewDevice) => void;
  /** Searches the network for devices, so that nothing has to be typed. */
  onSearch?: () => void;
};

/** If the password is wrong, the cloud's tries lock the device. */
const warnOfPassword = (goOn: () => void) =>
  ask({
    title: I18n.t('common.notice'),
    message: I18n.t('addDevice.devicePsdCheck'),
    cancelable: false,
    buttons: [{ text: I18n.t('common.confirm'), onPress: goOn }],
  });

/**
 * Asks for the kind, serial number and name of a new device, or only for the name if its code was scanned; for some
 * kinds also for the password. Adds the device once the entries are right.
 */
export function DeviceForm({ scannedDevice, isNewProject, isBusy, onAdd, onSearch }: Props) {
  const t = I18n.t;
  const [enteredDevice, setEnteredDevice] = useState(scannedDevice ?? noDevice);
  const [isChecked, setChecked] = useState(false);
  const { device, faults } = checkEntry(enteredDevice);
  const shownFaults = isChecked ? faults : undefined;
  const inputPropsOf = (name: 'deviceSn' | 'deviceName' | 'password') => ({
    value: enteredDevice[name] ?? '',
    onChangeText: (text: string) => setEnteredDevice((currentDevice) => ({ ...currentDevice, [name]: text })),
  });
  const isPasswordNeeded = needsPassword(enteredDevice);
  const add = () => {
    setChecked(true);
    if (faults) return;
    if (isPasswordNeeded) warnOfPassword(() => onAdd(device));
    else onAdd(device);
  };
  const { deviceType, deviceModel, deviceSn, deviceMac } = enteredDevice;
  return (
    <Screen
      isLocked={isBusy}
      foot={
        <Button type="primary" loading={isBusy} onPress={add}>
          {t(isBusy ? 'addDevice.adding' : isNewProject ? 'addDevice.addNewNetwork' : 'common.confirm')}
        </Button>
      }
    >
      {onSearch ? (
        <Rows>
          <Row icon="radar" title={t('conflict.title')} note={t('conflict.searchNote')} onPress={onSearch} />
        </Rows>
      ) : null}
      {scannedDevice ? (
        <Rows>
          <DeviceRow
            device={{ deviceType: deviceModel }}
            name={deviceModel}
            notes={[kindLabel(deviceType), labelled('SN', deviceSn), deviceMac && labelled('MAC', macText(deviceMac))]}
          />
        </Rows>
      ) : (
        <Rows title={t('addDevice.deviceType')}>
          {typedKinds(isNewProject).map((kind) => (
            <Row
              key={kind}
              title={kindLabel(kind)}
              chosen={kind === deviceType}
              onPress={() => setEnteredDevice((currentDevice) => ({ ...currentDevice, deviceType: kind }))}
            />
          ))}
        </Rows>
      )}
      {scannedDevice && shownFaults?.deviceSn ? <Notice tone="danger" text={shownFaults.deviceSn} /> : null}
      {isPasswordNeeded ? (
        <Card
          title={t('addDevice.prepareAdd', { name: t(isNewProject ? 'addDevice.theProject' : 'addDevice.theDevice') })}
        >
          <Text style={type.text}>{t('addDevice.prepare1')}</Text>
          <Text style={type.text}>{t('addDevice.prepare2')}</Text>
        </Card>
      ) : null}
      <Card style={styles.form}>
        {scannedDevice ? null : (
          <Field label={t('addDevice.sn')} required help={t('addDevice.snHelp')} error={shownFaults?.deviceSn}>
            <Input {...inputPropsOf('deviceSn')} autoCapitalize="characters" autoCorrect={false} maxLength={40} />
          </Field>
        )}
        {isPasswordNeeded ? (
          <Field label={t('ConflictHandle.devicePwd')} required error={shownFaults?.password}>
            <Input {...inputPropsOf('password')} secureTextEntry placeholder={t('addDevice.devicePsdPlease')} />
          </Field>
        ) : null}
        <Field label={t('addDevice.deviceName')} help={t('addDevice.nameHelp')} error={shownFaults?.deviceName}>
          <Input {...inputPropsOf('deviceName')} />
        </Field>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ form: { gap: space.l } });
