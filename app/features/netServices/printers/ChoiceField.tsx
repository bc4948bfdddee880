/*
 * Draws a required form field that is pressed instead of typed in. It keeps no state: the caller
 * reacts to `onPress` and passes the chosen text back as `value`.
 */
import { StyleSheet, Text } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Field } from '#/components/screen/Field';
import { fieldBox, hintColor, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = { label: string; value: string; error?: string; disabled?: boolean; onPress: () => void };

/** A field whose value is chosen on a sheet. */
export const ChoiceField = ({ label, value, error, disabled, onPress }: Props) => {
  // An empty `value` means that nothing is chosen. The prompt then takes its place on the screen,
  // in the hint's colour, and in the accessible label, so a screen reader announces it too.
  const shown = value || I18n.t('ConfigCloudPrinter.clickSelect');
  return (
    <Field label={label} required error={error}>
      <Press
        role="combobox"
        aria-label={`${label}, ${shown}`}
        disabled={disabled}
        onPress={onPress}
        style={[styles.box, error ? styles.wrong : undefined]}
      >
        <Text numberOfLines={1} style={[styles.text, !value && styles.hint]}>
          {shown}
        </Text>
        <Iconfont name="xia" color={Colors.text3} />
      </Press>
    </Field>
  );
};

const styles = StyleSheet.create({
  box: fieldBox,
  wrong: { borderColor: Colors.danger5 },
  text: { ...type.row, flex: 1 },
  hint: { color: hintColor },
});
