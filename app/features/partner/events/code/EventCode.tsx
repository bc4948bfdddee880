import { Image, StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

type Props = { workshopCode?: string; base64: string };

/** The code with which visitors check in. */
export const EventCode = ({ workshopCode, base64 }: Props) => (
  <Card>
    <View style={styles.content}>
      <Text style={type.row}>
        {I18n.t('Workshop.meetingCode')} <Text style={type.figure}>{workshopCode}</Text>
      </Text>
      <Image source={{ uri: base64 }} accessibilityLabel={I18n.t('Workshop.codePicture')} style={styles.picture} />
      <View>
        <Text style={styles.tip}>{I18n.t('Workshop.createSuccessTip2')}</Text>
        <Text style={styles.tip}>{I18n.t('Workshop.createSuccessTip3')}</Text>
      </View>
    </View>
  </Card>
);

const styles = StyleSheet.create({
  content: { alignItems: 'center', gap: space.l, paddingVertical: space.s },
  picture: { width: 240, height: 240 },
  tip: { ...type.text, textAlign: 'center' },
});
