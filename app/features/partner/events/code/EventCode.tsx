import type { ReactNode } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = {
  workshopCode?: string;
  /** The picture of the code, as a data URL. */
  base64?: string;
  /** Stands in the picture's place until there is one. */
  children?: ReactNode;
};

/** The code with which visitors check in. */
export const EventCode = ({ workshopCode, base64, children }: Props) => (
  <Card>
    <View style={styles.content}>
      <Text style={type.row}>
        {I18n.t('Workshop.meetingCode')} <Text style={type.figure}>{workshopCode}</Text>
      </Text>
      {base64 ? (
        <Image source={{ uri: base64 }} accessibilityLabel={I18n.t('Workshop.codePicture')} style={styles.picture} />
      ) : (
        <View style={[styles.picture, styles.coming]}>{children}</View>
      )}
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
  coming: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.m,
    padding: space.m,
    borderRadius: radius.card,
    backgroundColor: Colors.line4,
  },
  tip: { ...type.text, textAlign: 'center' },
});
