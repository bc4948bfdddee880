import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = {
  /** What keeps it from being saved. */
  fault?: string;
  /** What saving does to the people on the network. */
  note?: string;
  isBusy: boolean;
  disabled?: boolean;
  onSave: () => void;
};

/**
 * Shows the button that saves a form. Above it stands `fault`; if there is none, or while the form is being saved,
 * `note`.
 */
export const SaveFoot = ({ fault, note, isBusy, disabled, onSave }: Props) => {
  const shownFault = isBusy ? undefined : fault;
  return (
    <View style={styles.foot}>
      {shownFault ? (
        <Text role="alert" style={[type.note, styles.fault]}>
          {shownFault}
        </Text>
      ) : null}
      {note && !shownFault ? <Text style={type.note}>{note}</Text> : null}
      <Button type="primary" loading={isBusy} disabled={disabled || isBusy} onPress={onSave}>
        {I18n.t('common.save')}
      </Button>
    </View>
  );
};

const styles = StyleSheet.create({ foot: { gap: space.s }, fault: { color: Colors.danger5 } });
