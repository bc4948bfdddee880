import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';

type Props = {
  errorMsg?: string;
  /** Keeps clear of a label 80 wide. */
  isNeedKong?: boolean;
};

/** What is wrong with the field above. */
export function ErrorMsgContent({ errorMsg, isNeedKong }: Props) {
  const { width } = useWindowDimensions();
  return (
    <View style={styles.row}>
      {isNeedKong ? <View style={styles.label} /> : null}
      <Text role="alert" style={[styles.text, { maxWidth: width - 100 }]}>
        {errorMsg}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  label: { width: 80 },
  text: { fontSize: 12, lineHeight: 16, color: Colors.danger5 },
});
