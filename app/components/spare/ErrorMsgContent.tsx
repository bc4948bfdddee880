import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { usePageWidth } from '../pageWidth';
import { lineOf } from '../theme';

type Props = {
  errorMsg?: string;
  /** Indents the text by 80, for fields with a label of that width. */
  isNeedKong?: boolean;
};

/** The error line under a field. */
export function ErrorMsgContent({ errorMsg, isNeedKong }: Props) {
  const width = usePageWidth();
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
  text: { fontSize: 12, lineHeight: lineOf(16), color: Colors.danger5 },
});
