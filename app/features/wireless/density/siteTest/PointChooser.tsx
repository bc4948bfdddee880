import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Row } from '#/components/screen/Row';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

type Props = {
  isOpen: boolean;
  points: DeviceRecord[];
  onClose: () => void;
  onChoose: (point?: DeviceRecord) => void;
};

/**
 * A sheet in which the user chooses the access point that runs the test for crowded rooms. If he confirms without a
 * choice, `onChoose` gets undefined.
 */
export function PointChooser({ isOpen, points, onClose, onChoose }: Props) {
  const [chosenSn, setChosenSn] = useState<string>();
  const title = I18n.t('highDensity.selectTestAP');
  return (
    <ModalSheet isOpen={isOpen} position="bottom" swipeToClose={false} onDismiss={onClose} label={title}>
      <SheetHead title={title} onClose={onClose} />
      <ScrollView role="radiogroup" aria-label={title} style={styles.list}>
        {points.map(({ serialNumber, aliasName, onlineStatus }) => (
          <Row
            key={serialNumber}
            title={aliasName}
            note={labelled('SN', serialNumber)}
            right={onlineStatus === 'ON' ? undefined : <StatusBadge text={I18n.t('common.offline')} tone="danger" />}
            chosen={serialNumber === chosenSn}
            onPress={() => setChosenSn(serialNumber)}
          />
        ))}
      </ScrollView>
      <View style={styles.foot}>
        <Button type="primary" onPress={() => onChoose(points.find(({ serialNumber }) => serialNumber === chosenSn))}>
          {I18n.t('common.confirm')}
        </Button>
      </View>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  foot: { padding: space.l },
});
