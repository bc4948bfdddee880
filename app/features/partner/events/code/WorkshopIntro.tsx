import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

const families = [
  { title: 'workshop1', intro: ['workshopTip0'], purpose: ['workshopTip1', 'workshopTip2', 'workshopTip3'] },
  { title: 'tavrin1', intro: ['workshopTip4'], purpose: ['workshopTip5', 'workshopTip6', 'workshopTip7'] },
];

/** Explains the two families of events: workshops, and events where branded kits are handed out. */
export default function WorkshopIntro() {
  const words = (name: string) => I18n.t(`Workshop.${name}`);
  useHeader({ title: words('scheduleType') });
  const part = (title: string, names: string[]) => (
    <View style={styles.part}>
      <Text style={type.label}>{`• ${words(title)}`}</Text>
      {names.map((name) => (
        <Text key={name} style={[type.text, styles.words]}>
          {words(name)}
        </Text>
      ))}
    </View>
  );
  return (
    <Screen>
      {families.map(({ title, intro, purpose }) => (
        <Card key={title} title={words(title)}>
          {part('briefIntro', intro)}
          {part('purposeReminder', purpose)}
        </Card>
      ))}
    </Screen>
  );
}

const styles = StyleSheet.create({ part: { gap: space.xs }, words: { paddingLeft: space.m } });
