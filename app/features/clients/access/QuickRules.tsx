import { StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { ALWAYS, WEEKEND, WORKDAYS } from '#/model/clients/aclRules';

const OWN_TIMES = '';
const choices = [
  [WORKDAYS, 'accessControl.weekDay'],
  [WEEKEND, 'accessControl.weekend'],
  [ALWAYS, 'accessControl.everyDay'],
  [OWN_TIMES, 'accessControl.ownTimes'],
] as const;

type Props = {
  /** The name of a group of days, or '' for own times. */
  chosenName?: string;
  onChange: (name: string) => void;
  onClose: () => void;
  onConfirm: () => void;
};

/**
 * Asks on which days a client may not use the Internet: working days, weekends, every day, or times that the user sets
 * himself.
 */
export function QuickRules({ chosenName, onChange, onClose, onConfirm }: Props) {
  const t = I18n.t;
  const confirm = () => {
    if (chosenName === undefined) toast.showCenterTips(t('accessControl.selectRule'));
    else onConfirm();
  };
  return (
    <ModalSheet
      isOpen
      position="bottom"
      backdropOpacity={0.3}
      backdropPressToClose={false}
      swipeToClose={false}
      onDismiss={onClose}
      label={t('accessControl.repeat')}
    >
      <SheetHead title={t('accessControl.repeat')} />
      <Rows>
        {choices.map(([name, text]) => (
          <Row key={name} title={t(text)} chosen={chosenName === name} onPress={() => onChange(name)} />
        ))}
      </Rows>
      <View style={styles.answers}>
        <Button style={styles.answer} onPress={onClose}>
          {t('common.cancel')}
        </Button>
        <Button type="primary" style={styles.answer} onPress={confirm}>
          {t('common.confirm')}
        </Button>
      </View>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  answers: { flexDirection: 'row', gap: space.m, padding: space.l },
  answer: { flex: 1 },
});
