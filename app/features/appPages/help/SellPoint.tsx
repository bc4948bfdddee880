/*
 * Shows a fixed list of advantages as cards, each with an icon, a heading and a short text. The
 * page has no state and takes no parameters; all its wording comes from the translations.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

/**
 * The first word completes two text keys, `knowledge.sell.fast` and `knowledge.sell.fastText` for
 * instance, and the second names the icon. `as const` keeps the exact words as types, so an icon's
 * name can be checked where it is used.
 */
const points = [
  ['fast', 'rocket-launch'],
  ['cloud', 'cloud-check'],
  ['roam', 'ap'],
  ['alarm', 'alarmNew'],
  ['cost', 'wallet'],
] as const;

/** Lists the advantages of the maker's networks, with which installers can convince their customers. */
export default function SellPoint() {
  useHeader({ title: I18n.t('knowledge.sellPointTitle') });
  return (
    <Screen>
      {points.map(([name, icon]) => (
        <Card key={name}>
          <View style={styles.point}>
            <IconTile name={icon} />
            <View style={styles.words}>
              <Text role="heading" style={type.name}>
                {I18n.t(`knowledge.sell.${name}`)}
              </Text>
              <Text style={styles.text}>{I18n.t(`knowledge.sell.${name}Text`)}</Text>
            </View>
          </View>
        </Card>
      ))}
    </Screen>
  );
}

/**
 * `flex: 1` makes long texts wrap beside the icon.
 */
const styles = StyleSheet.create({
  point: { flexDirection: 'row', gap: space.m },
  words: { flex: 1, gap: 2 },
  text: { ...type.text, color: Colors.text2 },
});
