import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { type } from '../theme';

/** Shown in place of an empty list. */
export const NoData = ({ tipsText = I18n.t('common.noData') }: { tipsText?: string }) => (
  <Text style={styles.text}>{tipsText}</Text>
);

const styles = StyleSheet.create({ text: { ...type.text, marginTop: 50, color: Colors.text2, textAlign: 'center' } });
