import { StyleSheet, Text, View } from 'react-native';
import { Checkbox } from '#/components/kit/Checkbox';
import { Press } from '#/components/kit/Press';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Urls } from '#/core/constants/Urls';
import { push } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

type Props = { checked: boolean; onChange: (checked: boolean) => void };

/** The consent to the privacy statement, with the way to its text. */
export const Consent = ({ checked, onChange }: Props) => (
  <View style={styles.row}>
    <Checkbox
      checked={checked}
      onChange={({ target }) => onChange(target.checked)}
      accessibilityLabel={`${I18n.t('homeLogin.privateOne')} ${I18n.t('homeLogin.privateTwo')}`}
    >
      <Text style={styles.text}>{I18n.t('homeLogin.privateOne')}</Text>
    </Checkbox>
    <Press
      role="link"
      reach={12}
      onPress={() => push('OvraViewCommon', { url: Urls.privacyUrl, title: I18n.t('homeLogin.privateTwo') })}
    >
      <Text style={styles.link}>{I18n.t('homeLogin.privateTwo')}</Text>
    </Press>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.xs },
  text: { ...type.text, color: Colors.text2 },
  link: { ...type.label, color: Colors.primary5 },
});
