import { StyleSheet, Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = { headTitle?: string; headValue?: string; btnText?: string; createCallback: () => void };

/** Something that a new company can do next. */
export const NextStepCard = ({
  headTitle = I18n.t('staffCompany.installTips'),
  headValue,
  btnText = I18n.t('staffCompany.addStaffTips'),
  createCallback,
}: Props) => (
  <Card title={headTitle}>
    {headValue ? <Text style={styles.text}>{headValue}</Text> : null}
    <Button onPress={createCallback}>{btnText}</Button>
  </Card>
);

const styles = StyleSheet.create({ text: { ...type.text, color: Colors.text2 } });
