import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { Press } from '../kit/Press';
import { size } from '../theme';

/** A header button that opens the feedback screen. */
export const FeedbackLink = (_props: { navigation?: unknown }) => (
  <Press onPress={() => navigate('Suggestion')} style={styles.area}>
    <Text style={styles.text}>{I18n.t('netInfo.feedback')}</Text>
  </Press>
);

const styles = StyleSheet.create({
  // Taller than the header; the negative margin keeps the header as it is.
  area: {
    width: 100,
    height: 80,
    marginVertical: (size.header - 80) / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  text: { fontSize: 12, lineHeight: 16, color: Colors.text2 },
});
