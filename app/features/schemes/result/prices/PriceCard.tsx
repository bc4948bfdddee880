import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { SchemeDeviceRow } from '../../making/schemeRecords';
import { RowWords } from '../QuoteRow';
import { quoteText } from '../quoteTexts';
import { countOf } from '../RowPrice';
import { fieldText, isPriceValid, type PriceEdit, type PriceName } from './priceEdits';

const words = (key: string) => I18n.t(`makeSchemes.${key}`);

type Props = { row: SchemeDeviceRow; edit: PriceEdit; isChecked: boolean; onChange: (edit: PriceEdit) => void };

/** Fields for the two prices of a device in a quote: what the customer pays, and what it costs the installer. */
export const PriceCard = ({ row, edit, isChecked, onChange }: Props) => {
  /**
   * Returns the field for one of the two prices. It shows an error at once if a letter was typed, else only if
   * `isChecked`.
   */
  const priceField = (name: PriceName, label: string, placeholder: string, help?: string) => {
    const text = fieldText(row, edit, name);
    // Typing on can't correct a letter.
    const isWrong = !isPriceValid(row, edit, name) && (isChecked || /[^\d.]/.test(text));
    return (
      <Field
        label={label}
        help={help}
        error={isWrong ? I18n.t('validate.priceInvalid') : undefined}
        style={styles.field}
      >
        <Input
          accessibilityLabel={labelled([row.model, row.room?.name].filter(Boolean).join(', '), label)}
          value={text}
          placeholder={placeholder}
          keyboardType="decimal-pad"
          selectTextOnFocus
          unit={words('rnbPrice')}
          onChangeText={(newText) => onChange({ [name]: newText.trim() })}
        />
      </Field>
    );
  };
  const isCostUnknown = Number(edit.channelPrice ?? row.channelPrice) === 0;
  return (
    <Card>
      <RowWords row={row}>
        <Text style={type.label}>{countOf(row)}</Text>
      </RowWords>
      <View style={styles.fields}>
        {priceField('marketPrice', words('price'), words('inputPrice'))}
        {priceField(
          'channelPrice',
          quoteText('cost'),
          words('inputCostPrice'),
          isCostUnknown ? quoteText('askSales') : undefined,
        )}
      </View>
    </Card>
  );
};

const styles = StyleSheet.create({
  fields: { flexDirection: 'row', gap: space.m },
  field: { flex: 1 },
});
