import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { UpgradeHourSlot, UpgradeScheduleChoice } from './cloudUpgradeApi';
import { HourSlots } from './HourSlots';

type Props = {
  choice: UpgradeScheduleChoice;
  onClose: () => void;
  onConfirm: (slot: UpgradeHourSlot, isTomorrow: boolean) => void;
};

/**
 * A sheet on which the user chooses the hour of an upgrade from the next 24. The recommended one is chosen at first.
 */
export function HourSheet({ choice: { today, tomorrow, bestHour }, onClose, onConfirm }: Props) {
  const [chosenSlot, chooseSlot] = useState(() => [...today, ...tomorrow].find(({ hour }) => hour === bestHour));
  const confirm = () => chosenSlot && onConfirm(chosenSlot, tomorrow.includes(chosenSlot));
  return (
    <ModalSheet
      isOpen
      position="bottom"
      backdropOpacity={0.3}
      swipeToClose={false}
      onDismiss={onClose}
      label={I18n.t('deviceUpdate.scheduleTitle')}
      style={styles.sheet}
    >
      <SheetHead
        title={I18n.t('deviceUpdate.scheduleTitle')}
        onClose={onClose}
        right={
          <Button type="text" onPress={confirm}>
            {I18n.t('common.confirm')}
          </Button>
        }
      />
      <ScrollView contentContainerStyle={styles.hours}>
        <HourSlots title={I18n.t('upgradeNet.today1')} slots={today} chosen={chosenSlot} onChoose={chooseSlot} />
        <HourSlots title={I18n.t('upgradeNet.tomorrow2')} slots={tomorrow} chosen={chosenSlot} onChoose={chooseSlot} />
      </ScrollView>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  sheet: { maxHeight: '80%' },
  hours: { padding: space.l, paddingTop: 0, gap: space.l },
});
