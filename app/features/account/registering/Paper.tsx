import { StyleSheet, Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { Failure } from '#/components/screen/Failure';
import { NoData } from '#/components/screen/NoData';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { space, type } from '#/components/theme';
import { paragraphsOf } from './paragraphs';

type Props = { loading: boolean; text?: string; error: unknown; onRetry: () => void };

/** Shows the text of an agreement or a policy, or why it could not be read. */
export const Paper = ({ loading, text = '', error, onRetry }: Props) => {
  const paragraphs = paragraphsOf(text);
  /** Returns the paragraphs or, if there are none, the progress, the error or a note. */
  const renderText = () => {
    if (loading) return <Skeleton kind="rows" rows={6} />;
    if (!paragraphs.length) return error ? <Failure error={error} onRetry={onRetry} /> : <NoData />;
    return (
      <Card style={styles.paper}>
        {paragraphs.map((paragraph, index) => (
          <Text
            // biome-ignore lint/suspicious/noArrayIndexKey: the paragraphs keep their order
            key={index}
            selectable
            role={paragraph.isHeading ? 'heading' : undefined}
            style={paragraph.isHeading ? [type.name, index > 0 && styles.next] : type.text}
          >
            {paragraph.text}
          </Text>
        ))}
      </Card>
    );
  };
  return <Screen>{renderText()}</Screen>;
};

const styles = StyleSheet.create({ paper: { gap: space.s }, next: { marginTop: space.m } });
