import { addressKeyboard } from '#/components/form/AddressFields';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Segments } from '#/components/screen/Segments';
import { I18n } from '#/core/text/I18n';
import type { IpSegment } from '#/services/cloud/ipManagement';
import type { IpRangeItem, RangeFaults } from './ipRanges';
import { WordButton } from './WordButton';

type Props = {
  item: IpRangeItem;
  faults: RangeFaults;
  disabled: boolean;
  onChange: (change: Partial<IpRangeItem>) => void;
  onChooseType: (type: IpSegment['type']) => void;
  onDelete: () => void;
  /** Absent if the range has the addresses that the gateway gives out now. */
  onFollow?: () => void;
};

/**
 * Shows the fields for a range of IP addresses: its name, type, first and last address. The type can be chosen until
 * the range is saved, unless it must be static. Addresses that the gateway gives out (DHCP) can't be typed: if it gives
 * out others by now, `onFollow` takes them over.
 */
export function RangeForm({ item, faults, disabled, onChange, onChooseType, onDelete, onFollow }: Props) {
  const t = I18n.t;
  const address = (field: 'startIp' | 'endIp') => (
    <Field label={t(`IpManager.${field}`)} error={faults[field] || undefined}>
      <Input
        value={item[field]}
        onChangeText={(text) => onChange({ [field]: text.trim() })}
        placeholder={t(`IpManager.${field}Tips`)}
        editable={!disabled && item.type === 'STATIC'}
        keyboardType={addressKeyboard}
      />
    </Field>
  );
  return (
    <Card
      title={item.ipRangeName || t('IpManager.unnamed')}
      more={<WordButton text={t('common.delete')} disabled={disabled} onPress={onDelete} />}
    >
      <Field label={t('IpManager.remark')} error={faults.ipRangeName || undefined}>
        <Input
          value={item.ipRangeName}
          onChangeText={(ipRangeName) => onChange({ ipRangeName })}
          placeholder={t('IpManager.remarkTips')}
          editable={!disabled}
        />
      </Field>
      <Field label={t('IpManager.rangeType')} error={faults.type || undefined}>
        <Segments
          options={[
            { value: 'DHCP' as const, label: t('IpManager.typeDhcp') },
            { value: 'STATIC' as const, label: t('IpManager.typeStatic1') },
          ]}
          value={item.type as IpSegment['type']}
          onChange={onChooseType}
          disabled={disabled || item.isFixed}
        />
      </Field>
      {item.type === 'unknown' ? null : (
        <>
          {address('startIp')}
          {address('endIp')}
        </>
      )}
      {onFollow ? (
        <Notice text={t('IpManager.poolChanged')} action={t('IpManager.followPool')} onAction={onFollow} />
      ) : null}
    </Card>
  );
}
