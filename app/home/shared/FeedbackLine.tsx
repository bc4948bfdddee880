import { StyleSheet, Text } from 'react-native';
import { Press } from '#/components/kit/Press';
import { size, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';

/** A link at the end of a tab for sending feedback. `source`: the tab's name in the statistics. */
export const FeedbackLine = ({ text, source }: { text: string; source: string }) => (
  <Press
    role="link"
    onPress={() => {
      trackEvent(eventRecords.evClickScenefeedback, { source });
      navigate('Suggestion');
    }}
    style={styles.line}
  >
    <Text style={styles.text}>
      {text} <Text style={styles.link}>{I18n.t('common.feedback')}</Text>
    </Text>
  </Press>
);

const styles = StyleSheet.create({
  line: { minHeight: size.touch, justifyContent: 'center' },
  text: { ...type.note, textAlign: 'center' },
  link: { color: Colors.primary5, fontWeight: '600' },
});
