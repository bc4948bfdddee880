import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { Field } from '../screen/Field';
import { useIsFixed } from '../screen/fieldContext';
import { fieldBox, hintColor, type, unusable } from '../theme';

type Props = {
  label: string;
  value?: string;
  required?: boolean;
  error?: string;
  disabled?: boolean;
  icon?: IconName;
  onPress: () => void;
};

/**
 * A labelled field that shows the chosen value. The user can't type into it: `onPress` has to open a sheet with the
 * choices.
 */
export const ChoiceField = ({ label, value, required, error, disabled, icon = 'xia', onPress }: Props) => {
  const text = value || I18n.t('common.choose');
  const isFixed = useIsFixed(disabled);
  return (
    <Field label={label} required={required} error={error}>
      <Press
        role="combobox"
        aria-label={`${label}, ${text}`}
        disabled={isFixed}
        onPress={onPress}
        style={[styles.box, error ? styles.wrong : undefined, isFixed && unusable]}
      >
        <Text numberOfLines={1} style={[styles.text, !value && styles.hint]}>
          {text}
        </Text>
        <Iconfont name={icon} color={Colors.text3} />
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
