import { StyleSheet, Text, View } from 'react-native';
import { Link } from '#/components/common/Link';
import { Checkbox } from '#/components/kit/Checkbox';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = { checked: boolean; onChange: (checked: boolean) => void };

/** The consent to the user agreement, with the way to its text. */
export const Agreement = ({ checked, onChange }: Props) => (
  <View style={styles.row}>
    <Checkbox
      checked={checked}
      onChange={({ target }) => onChange(target.checked)}
      accessibilityLabel={`${I18n.t('register.registerAgree')} ${I18n.t('register.term')}`}
      style={{ color: checked ? Colors.success5 : undefined }}
    >
      <Text style={styles.text}>{I18n.t('register.registerAgree')}</Text>
    </Checkbox>
    <Link to="RegisterXy">{I18n.t('register.term')}</Link>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.xs, paddingHorizontal: space.xs },
  text: { ...type.text, color: Colors.text2 },
});
