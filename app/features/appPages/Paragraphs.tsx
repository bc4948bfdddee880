import { StyleSheet, Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { lineOf, space, type } from '#/components/theme';

type Props = {
  head?: string;
  texts: string[];
  /** Each text begins with its subject and a colon. */
  named?: boolean;
};

/** The first words of a text, up to a colon that comes before any full stop. */
const SUBJECT = /^[^:：.。]+[:：](?=.)/;

/**
 * Shows a page of paragraphs, under a heading if `head` is set. With `named`, each paragraph begins with its subject
 * and a colon, which are set off from the rest.
 */
export const Paragraphs = ({ head, texts, named }: Props) => (
  <Screen>
    <Card style={styles.card}>
      {head ? (
        <Text role="heading" style={type.header}>
          {head}
        </Text>
      ) : null}
      {texts.map((text) => {
        const subject = named ? (SUBJECT.exec(text)?.[0] ?? '') : '';
        return (
          <Text key={text} style={styles.text}>
            {subject ? <Text style={styles.name}>{subject}</Text> : null}
            {text.slice(subject.length)}
          </Text>
        );
      })}
    </Card>
  </Screen>
);

const styles = StyleSheet.create({
  card: { gap: space.l },
  text: { ...type.text, lineHeight: lineOf(22) },
  name: { fontWeight: '600' },
});
