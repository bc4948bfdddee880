/*
 * Draws a fixed help page from a table of text keys, one card for each row, and translates the
 * keys while rendering.
 */
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

/**
 * The first key of a row is the card's title, the others are its paragraphs. They are React keys
 * too, so a title must not occur twice among the rows, nor a paragraph twice in its row.
 */
const cards = [
  ['staffCompany.vadHelp1', 'staffCompany.vadHelp2', 'staffCompany.vadHelp3'],
  ['staffCompany.vadHelp4', 'staffCompany.vadHelp5', 'staffCompany.vadHelp6'],
];

/** Explains what a distributor is, and how a company becomes one. */
export default function SalesAuthHelp() {
  const t = I18n.t;
  useHeader({ title: t('staffCompany.salesAuth') });
  return (
    <Screen>
      {cards.map(([title = '', ...paragraphs]) => (
        <Card key={title} title={t(title)}>
          {paragraphs.map((text) => (
            <Text key={text} style={styles.text}>
              {t(text)}
            </Text>
          ))}
        </Card>
      ))}
    </Screen>
  );
}

const styles = StyleSheet.create({ text: { ...type.text, color: Colors.text2 } });
