import { type StyleProp, Text, type TextStyle } from 'react-native';
import { I18n } from '#/core/text/I18n';

type Props = {
  /** A key of the catalogue. */
  text: string;
  params: Record<string, string | number | undefined>;
  /** The styles of the marked parameters. */
  marks: Record<string, StyleProp<TextStyle>>;
};

const DELIMITER = '\u0000';

/**
 * A translated sentence in which some words, such as names, have a style of their own. `marks`: the styles by the names
 * of the `params`. Use it inside a `Text`.
 */
export const Phrase = ({ text, params, marks }: Props) => {
  // `valueOf` lets a word beside a number take the form that fits the number.
  const placeholderFor = (name: string) => ({
    toString: () => DELIMITER + name + DELIMITER,
    valueOf: () => params[name],
  });
  const placeholders = Object.fromEntries(Object.keys(marks).map((name) => [name, placeholderFor(name)]));
  return I18n.t(text, { ...params, ...placeholders })
    .split(DELIMITER)
    .map((part, index) =>
      index % 2 ? (
        <Text key={part} style={marks[part]}>
          {params[part]}
        </Text>
      ) : (
        part
      ),
    );
};
