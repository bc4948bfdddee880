import { StyleSheet, Text } from 'react-native';
import { space, type } from '../theme';

type Props = {
  text: string;
  /** The rows are one field of a form. */
  isField?: boolean;
};

/** The title of a card of rows, within the card. */
export const RowsTitle = ({ text, isField }: Props) => (
  <Text role="heading" style={[styles.title, isField && type.label]}>
    {text}
  </Text>
);

const styles = StyleSheet.create({
  title: { ...type.header, paddingHorizontal: space.l, paddingTop: space.l },
});
