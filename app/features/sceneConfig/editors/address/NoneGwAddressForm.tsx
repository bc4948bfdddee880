import { addressKeyboard } from '#/components/form/AddressFields';
import { Card } from '#/components/screen/Card';
import { I18n } from '#/core/text/I18n';
import { withMask } from '#/model/scene/config/maskChoice';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { CheckedField } from '../CheckedField';
import { MaskField } from './MaskField';
import { VlanField } from './VlanField';

type Values = Pick<SceneBusinessItem, 'vlan' | 'ipRange'>;

type Props = {
  value: Values;
  onChange: (change: Partial<Values>) => void;
  canSetVlan1?: boolean;
  /** The name of the device above the network, which gives out the addresses. */
  upLinkStatus?: { status?: string };
};

/**
 * Shows fields for the VLAN of a Wi-Fi or wired network without a gateway, and for the address that the main device has
 * there. The address may be left out, because the device above the network serves the clients.
 */
export function NoneGwAddressForm({ value, onChange, canSetVlan1, upLinkStatus }: Props) {
  const t = I18n.t;
  const { vlan, ipRange } = value;
  const uplinkName = upLinkStatus?.status;
  return (
    <Card>
      <VlanField {...{ vlan, canSetVlan1 }} onChange={(next) => onChange({ vlan: next })} />
      {vlan === '1' ? null : (
        <>
          <CheckedField
            label={t('NoneGwConfig.address')}
            help={t(`NoneGwConfig.addressHelp${uplinkName ? 'Uplink' : ''}`, { uplink: uplinkName })}
            value={ipRange.ipaddr}
            rule="ip"
            onChangeText={(text) => onChange({ ipRange: { ...ipRange, ipaddr: text.trim() } })}
            keyboardType={addressKeyboard}
          />
          {ipRange.ipaddr ? (
            <MaskField mask={ipRange.netMask} onChange={(length) => onChange({ ipRange: withMask(ipRange, length) })} />
          ) : null}
        </>
      )}
    </Card>
  );
}
