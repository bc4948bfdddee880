import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { hairline, space, type } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { explainFault, type FaultView } from './faults';

const MAX_SHOWN_DEVICES = 10;

type Props<D> = {
  fault: string[];
  devices: D[];
  view?: FaultView;
  /** Opens the page of a device. */
  onOpen?: (device: D) => void;
  /** Adds the devices to the network. Shown in place of advice. */
  onAdd?: () => void;
};

/**
 * Lists the devices that have the same fault, with its reason and what to do about it. If the devices can be added to
 * the network (`onAdd`), a button for that stands in place of the advice.
 */
export function FaultCard<D extends object>({ fault, devices, view = 'offline', onOpen, onAdd }: Props<D>) {
  const t = I18n.t;
  const [areAllShown, showAll] = useState(false);
  // The other views show devices near by, for which only the model is known: it is their name.
  const isOfflineView = view === 'offline';
  const { reason, advice } = explainFault(fault, view);
  return (
    <Rows>
      {(areAllShown ? devices : devices.slice(0, MAX_SHOWN_DEVICES)).map((device) => {
        const { deviceTypeName, serialNumberT } = transformDeviceInfo(device);
        const model = isOfflineView ? `${deviceTypeName} · ` : '';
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
          title={areAllShown ? t('netInfo.showLess') : t('netInfo.showAll', { count: devices.length })}
          icon={areAllShown ? 'chevron-up' : 'chevron-down'}
          arrow={false}
          onPress={() => showAll(!areAllShown)}
        />
      ) : null}
      <View style={styles.foot}>
        <Text style={type.note}>{t(isOfflineView ? 'netInfo.offlineReason' : 'netInfo.problemReason')}</Text>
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
