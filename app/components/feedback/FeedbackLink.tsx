import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { Press } from '../kit/Press';

/** A header button that opens the feedback screen. */
export const FeedbackLink = (_props: { navigation?: unknown }) => (
  <Press onPress={() => navigate('Suggestion')} style={styles.area}>
    <Text style={styles.text}>{I18n.t('netInfo.feedback')}</Text>
  </Press>
);

const styles = StyleSheet.create({
  area: { width: 100, height: 80, alignItems: 'center', justifyContent: 'center' },
  text: { fontSize: 12, lineHeight: 16, color: Colors.text2 },
});
