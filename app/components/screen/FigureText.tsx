import { StyleSheet, Text, type TextProps, View } from 'react-native';
import { type } from '../theme';

type Props = Pick<TextProps, 'style'> & {
  text: string;
  /** Puts a small unit below the figure. */
  isNarrow?: boolean;
};

/**
 * Shows a figure in large letters. A unit of several letters, such as "Mbps", is small: beside the figure, or below it
 * if `isNarrow`.
 */
export const FigureText = ({ text, isNarrow, style }: Props) => {
  const [, value = text, unit] = /^(.*\d)\u00a0([^\d%]{3,})$/.exec(text) ?? [];
  const look = [type.figure, style];
  if (!unit) return <Text style={look}>{text}</Text>;
  if (isNarrow) {
    return (
      <View style={styles.column}>
        <Text style={look}>{value}</Text>
        <Text style={type.note}>{unit}</Text>
      </View>
    );
  }
  return (
    <Text style={look}>
      {value}
      <Text style={type.note}>{`\u00a0${unit}`}</Text>
    </Text>
  );
};

const styles = StyleSheet.create({ column: { alignItems: 'center' } });
