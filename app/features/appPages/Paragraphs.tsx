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

/** A page of text, under a heading if `head` is set. */
export const Paragraphs = ({ head, texts, named }: Props) => (
  <Screen>
    <Card style={styles.card}>
      {head ? (
        <Text role="heading" style={type.header}>
          {head}
        </Text>
      ) : null}
      {texts.map((text) => {
        const [, name = '', rest = text] = (named && /^([^:：.。]+[:：])(.+)$/.exec(text)) || [];
        return (
          <Text key={text} style={styles.text}>
            {name ? <Text style={styles.name}>{name}</Text> : null}
            {rest}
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
