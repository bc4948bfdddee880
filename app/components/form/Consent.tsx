import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Checkbox } from '../kit/Checkbox';
import { Press } from '../kit/Press';
import { space, type } from '../theme';

type Props = {
  /** The key of a text with `{{agreement}}` in it. */
  text: string;
  agreement: string;
  onOpen: () => void;
  checked: boolean;
  onChange: (checked: boolean) => void;
};

const PLACEHOLDER = '\u0000';

/** A checkbox with which the user agrees to an agreement, with a link that opens its text. */
export function Consent({ text, agreement, onOpen, checked, onChange }: Props) {
  const [textBefore, textAfter] = I18n.t(text, { agreement: PLACEHOLDER }).split(PLACEHOLDER);
  return (
    <View style={styles.row}>
      <Checkbox
        checked={checked}
        onChange={({ target }) => onChange(target.checked)}
        accessibilityLabel={I18n.t(text, { agreement })}
      >
        <Text style={styles.text}>{textBefore?.trim()}</Text>
      </Checkbox>
      <Press role="link" reach={12} onPress={onOpen}>
        <Text style={styles.link}>{agreement}</Text>
      </Press>
      {textAfter?.trim() ? <Text style={styles.text}>{textAfter.trim()}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.xs },
  text: { ...type.text, color: Colors.text2 },
  link: { ...type.label, color: Colors.primary5 },
});
