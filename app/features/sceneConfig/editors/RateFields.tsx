import { StyleSheet, View } from 'react-native';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

export type Rates = { downSpeed: string; upSpeed: string };

type Props = Rates & {
  downText?: string;
  upText?: string;
  onChange: (rates: Rates) => void;
};

/** Two speeds side by side, in Mbps. */
export function RateFields({ downSpeed, upSpeed, downText, upText, onChange }: Props) {
  const renderRate = (label: string, value: string, onChangeText: (text: string) => void) => (
    <Field label={label} style={styles.field}>
      <Input value={`${value}`} onChangeText={onChangeText} keyboardType="number-pad" maxLength={5} unit="Mbps" />
    </Field>
  );
  return (
    <View style={styles.pair}>
      {renderRate(downText || I18n.t('EditNetInfo.download'), downSpeed, (text) =>
        onChange({ downSpeed: text, upSpeed }),
      )}
      {renderRate(upText || I18n.t('EditNetInfo.upload'), upSpeed, (text) => onChange({ downSpeed, upSpeed: text }))}
    </View>
  );
}

const styles = StyleSheet.create({
  pair: { flexDirection: 'row', gap: space.m },
  field: { flex: 1 },
});
