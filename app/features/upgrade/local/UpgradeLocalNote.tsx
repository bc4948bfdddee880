import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Explains in three steps how to have the cloud upgrade access points that are without a gateway. */
export default function UpgradeLocalNote() {
  useHeader({ title: I18n.t('localUpgrade.upgrade') });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => back()}>
          {I18n.t('localUpgrade.returnPrjDetail')}
        </Button>
      }
    >
      <Card>
        <View style={styles.body}>
          <IconTile name="yunguanli" size={72} round />
          <Text role="heading" style={styles.title}>
            {I18n.t('localUpgrade.operatorAsFollew')}
          </Text>
          {['localUpgrade.confNetwork', 'localUpgrade.cloudMnmt2Prj', 'localUpgrade.wholeNetUpgrade'].map((key) => (
            <Text key={key} style={styles.line}>
              {I18n.t(key)}
            </Text>
          ))}
        </View>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  body: { alignItems: 'center', gap: space.m, paddingVertical: space.l },
  title: { ...type.title, textAlign: 'center' },
  line: { ...type.text, textAlign: 'center' },
});
