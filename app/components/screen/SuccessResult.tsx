import { Fragment, isValidElement, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { lineOf } from '../theme';

type Props = {
  summaryText?: string;
  /** Lines of text, or ready elements. */
  detailText?: ReactNode[];
  buttonText?: string;
  onButtonPress?: () => void;
};

/** Says that something has worked, with details and a button to go on. */
export const SuccessResult = ({
  summaryText,
  detailText = [],
  buttonText = I18n.t('common.back'),
  onButtonPress,
}: Props) => (
  <View style={styles.body}>
    <Iconfont name="chenggong" size={80} color={Colors.success5} />
    <Text role="heading" style={styles.summary}>
      {summaryText}
    </Text>
    {detailText.map((line, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the lines keep their order
      <Fragment key={index}>{isValidElement(line) ? line : <Text style={styles.detail}>{line}</Text>}</Fragment>
    ))}
    <Button
      type="primary"
      onPress={() => {
        if (typeof onButtonPress === 'function') onButtonPress();
      }}
      style={styles.button}
    >
      {buttonText}
    </Button>
  </View>
);

const styles = StyleSheet.create({
  body: { alignItems: 'center', paddingTop: 75, paddingHorizontal: 16 },
  summary: {
    marginTop: 15,
    fontSize: 16,
    lineHeight: lineOf(22),
    fontWeight: '600',
    color: Colors.text1,
    textAlign: 'center',
  },
  detail: {
    marginTop: 4,
    fontWeight: '400',
    fontSize: 14,
    lineHeight: lineOf(20),
    color: Colors.text2,
    textAlign: 'center',
  },
  button: { marginTop: 120, width: 237 },
});
