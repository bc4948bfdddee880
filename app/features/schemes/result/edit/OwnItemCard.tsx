import { useState } from 'react';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { I18n } from '#/core/text/I18n';
import { CountStepper } from '../../CountStepper';
import { type ItemField, type OwnItem, refusalOf } from './ownItems';

type Props = { item: OwnItem; isChecked: boolean; onChange: (item: OwnItem) => void; onRemove?: () => void };

/**
 * The form for a row that the user adds to a quote himself: its name, number, unit and price. Shows a field's error
 * once he has left it, or for all fields if `isChecked`.
 */
export function OwnItemCard({ item, isChecked, onChange, onRemove }: Props) {
  const [leftFields, setLeftFields] = useState<ItemField[]>([]);
  const errorOf = (field: ItemField) =>
    isChecked || leftFields.includes(field) ? refusalOf(item, field) || undefined : undefined;
  const noteLeft = (field: ItemField) => () => setLeftFields((current) => [...current, field]);
  return (
    <Card>
      <Field label={I18n.t('makeSchemes.ownName')} error={errorOf('model')}>
        <Input
          value={item.model}
          placeholder={I18n.t('makeSchemes.ownNameHint')}
          onChangeText={(model) => onChange({ ...item, model })}
          onBlur={noteLeft('model')}
        />
      </Field>
      <Field label={I18n.t('common.num')} error={errorOf('num')}>
        <CountStepper value={item.num} onChange={(num) => onChange({ ...item, num })} />
      </Field>
      <Field label={I18n.t('common.unit')} error={errorOf('unit')}>
        <Input
          value={item.unit}
          placeholder={I18n.t('makeSchemes.unitHint')}
          maxLength={8}
          onChangeText={(unit) => onChange({ ...item, unit })}
          onBlur={noteLeft('unit')}
        />
      </Field>
      <Field label={I18n.t('common.normalPrice')} error={errorOf('marketPrice')}>
        <Input
          value={item.marketPrice}
          keyboardType="decimal-pad"
          unit={I18n.t('makeSchemes.rnbPrice')}
          onChangeText={(text) => onChange({ ...item, marketPrice: text.trim() })}
          onBlur={noteLeft('marketPrice')}
        />
      </Field>
      {onRemove ? (
        <Button type="text" onPress={onRemove}>
          {I18n.t('common.delete')}
        </Button>
      ) : null}
    </Card>
  );
}
