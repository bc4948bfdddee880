import { addressKeyboard } from '#/components/form/AddressFields';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { cacuIpNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { withMask } from '#/model/scene/config/maskChoice';
import type { IpRange, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { CheckedField } from '../CheckedField';
import { DhcpPositionField } from './DhcpPositionField';
import { MaskField } from './MaskField';
import { VlanField } from './VlanField';

type Values = Pick<SceneBusinessItem, 'vlan' | 'ipRange' | 'dhcpPosition'>;

type Props = {
  value: Values;
  onChange: (change: Partial<Values>) => void;
  canSetVlan1?: boolean;
  /** Whether the user can choose which device gives out the addresses. */
  canSetDhcpPosition?: boolean;
};

/**
 * Shows fields for the VLAN of a Wi-Fi or wired network, and for the addresses that its clients get. VLAN 1 has
 * addresses already, so it gets no fields for them.
 */
export function HighSettingForm({ value, onChange, canSetVlan1, canSetDhcpPosition }: Props) {
  const t = I18n.t;
  const { vlan, ipRange, dhcpPosition } = value;
  // The device that gives out the addresses has one itself.
  const maxIpNum = cacuIpNum(ipRange.netMask) - 1;
  const change = (fields: Partial<IpRange>) => onChange({ ipRange: { ...ipRange, ...fields } });
  return (
    <>
      <Card>
        <VlanField {...{ vlan, canSetVlan1 }} onChange={(next) => onChange({ vlan: next })} />
      </Card>
      {vlan === '1' ? null : (
        <Card title={t('renderHighSetting2.dhcpPoolSetting')}>
          <CheckedField
            label={t('renderHighSetting2.address')}
            help={t('renderHighSetting2.addressHelp')}
            value={ipRange.ipaddr}
            rule="ip"
            onChangeText={(text) => change({ ipaddr: text.trim() })}
            keyboardType={addressKeyboard}
          />
          <MaskField mask={ipRange.netMask} onChange={(length) => onChange({ ipRange: withMask(ipRange, length) })} />
          <Field label={t('createNet.ipNumber')} help={t('renderHighSetting2.upTo', { most: maxIpNum })}>
            <Input
              value={`${ipRange.ipNum}`}
              placeholder={`${maxIpNum}`}
              onChangeText={(ipNum) => change({ ipNum: ipNum.trim() })}
              keyboardType="number-pad"
              maxLength={5}
            />
          </Field>
          {canSetDhcpPosition ? (
            <DhcpPositionField value={dhcpPosition} onChange={(next) => onChange({ dhcpPosition: next })} />
          ) : null}
        </Card>
      )}
    </>
  );
}
