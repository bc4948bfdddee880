import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

/** Explains how the network can be set up for surveillance cameras. The button leads to that set-up. */
export default function CctvTip({ gotoEnableCCTV }: SceneCardProps) {
  const t = I18n.t;
  return (
    <Card>
      <Picture source={getImage('NetInfoDetail3_cctv')} />
      <View style={styles.words}>
        <Text role="heading" style={[type.header, styles.centred]}>
          {t('NetSceneSmart.cctvTip')}
        </Text>
        <Text style={[type.note, styles.centred]}>{t('NetSceneSmart.cctvTip1')}</Text>
      </View>
      <Button type="primary" onPress={gotoEnableCCTV}>
        {t('NetSceneSmart.enableScheme')}
      </Button>
    </Card>
  );
}

const styles = StyleSheet.create({
  words: { gap: space.xs, paddingBottom: space.s },
  centred: { textAlign: 'center', color: Colors.text1 },
});
