import { StyleSheet, Text } from 'react-native';
import { NoData } from '#/components/common/NoData';
import { Card } from '#/components/screen/Card';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { space, type } from '#/components/theme';

const signs: Record<string, string> = { nbsp: ' ', lt: '<', gt: '>', quot: '"', '#39': "'", amp: '&' };

/** The cloud's editors write with tags; only paragraphs and headings are kept of them. */
const paragraphs = (text: string) =>
  text
    .replace(/<(style|script)\b[\s\S]*?<\/\1>/gi, '')
    .replace(/<h\d[^>]*>/gi, '\n# ')
    .replace(/<(?:br|\/p|\/h\d|\/li|\/div|\/tr)\b[^>]*>/gi, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/&(nbsp|lt|gt|quot|#39|amp);/g, (_, name) => signs[name] ?? '')
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line && line !== '#');

type Props = { loading: boolean; text?: string; error: unknown; onRetry: () => void };

/** An agreement or a policy, to be read. */
export const Paper = ({ loading, text = '', error, onRetry }: Props) => {
  const lines = paragraphs(text);
  return (
    <Screen>
      {loading ? (
        <Skeleton kind="rows" rows={6} />
      ) : lines.length ? (
        <Card style={styles.paper}>
          {lines.map((line, at) => (
            <Text
              // biome-ignore lint/suspicious/noArrayIndexKey: the lines keep their order
              key={at}
              selectable
              role={line.startsWith('# ') ? 'heading' : undefined}
              style={line.startsWith('# ') ? [type.name, at > 0 && styles.next] : type.text}
            >
              {line.replace(/^# /, '')}
            </Text>
          ))}
        </Card>
      ) : error ? (
        <Failure error={error} onRetry={onRetry} />
      ) : (
        <NoData />
      )}
    </Screen>
  );
};

const styles = StyleSheet.create({ paper: { gap: space.s }, next: { marginTop: space.m } });
