import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { hairline, space, type } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { type View as Asked, explainFault } from './faults';

const MAX_SHOWN_DEVICES = 10;

type Props<D> = {
  fault: string[];
  devices: D[];
  view?: Asked;
  /** Opens the page of a device. */
  onOpen?: (device: D) => void;
  /** Adds the devices to the network. Shown in place of advice. */
  onAdd?: () => void;
};

/** Shows the devices with one fault, its reason and what to do. */
export function FaultCard<D extends object>({ fault, devices, view = 'offline', onOpen, onAdd }: Props<D>) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  const isNear = view !== 'offline';
  const { reason, advice } = explainFault(fault, view);
  return (
    <Rows>
      {(isOpen ? devices : devices.slice(0, MAX_SHOWN_DEVICES)).map((device) => {
        const { deviceTypeName, serialNumberT } = transformDeviceInfo(device);
        const model = isNear ? '' : `${deviceTypeName} · `;
        return (
          <DeviceRow
            key={serialNumberT}
            device={device}
            notes={[`${model}${labelled('SN', serialNumberT)}`]}
            onPress={onOpen && (() => onOpen(device))}
          />
        );
      })}
      {devices.length > MAX_SHOWN_DEVICES ? (
        <Row
          title={isOpen ? t('netInfo.showLess') : t('netInfo.showAll', { count: devices.length })}
          icon={isOpen ? 'chevron-up' : 'chevron-down'}
          arrow={false}
          onPress={() => setOpen(!isOpen)}
        />
      ) : null}
      <View style={styles.foot}>
        <Text style={type.note}>{t(isNear ? 'netInfo.problemReason' : 'netInfo.offlineReason')}</Text>
        <Text style={type.name}>{reason}</Text>
        {onAdd ? null : (
          <>
            <Text style={[type.note, styles.second]}>{t('common.processSuggestion')}</Text>
            {advice.map((line) => (
              <Text key={line} style={type.text}>
                {line}
              </Text>
            ))}
          </>
        )}
      </View>
      {onAdd ? <Row title={t('conflict.addToProject')} onPress={onAdd} /> : null}
    </Rows>
  );
}

const styles = StyleSheet.create({
  foot: { ...hairline, marginHorizontal: space.l, paddingVertical: space.l, gap: space.xs },
  second: { marginTop: space.s },
});
