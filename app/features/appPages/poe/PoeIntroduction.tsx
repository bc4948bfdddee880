import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { hairline, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

const QUESTION_COUNT = 9;

/** Questions and answers about power over the network cable. */
export default function PoeIntroduction() {
  useHeader({ title: I18n.t('Poe.intro') });
  return (
    <Screen>
      <Card title={I18n.t('Poe.hint')}>
        {Array.from({ length: QUESTION_COUNT }, (_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the questions keep their order
          <View key={index} style={styles.entry}>
            <Text role="heading" style={type.label}>
              {I18n.t(`Poe.faq.${index}.question`)}
            </Text>
            <Text style={styles.answer}>{I18n.t(`Poe.faq.${index}.answer`)}</Text>
          </View>
        ))}
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  entry: { ...hairline, gap: space.xs, paddingTop: space.m },
  answer: { ...type.text, color: Colors.text2 },
});
