/*
 * Draws the address card for a bridge and keeps no state of its own. Each edit hands a complete
 * new `BridgeAddress` to `onChange`, and the parent has to pass it back as `value` for the change
 * to show.
 */
import { Text } from 'react-native';
import { AddressFields } from '#/components/form/AddressFields';
import { Card } from '#/components/screen/Card';
import { Segments } from '#/components/screen/Segments';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { allowedInAddress, type BridgeAddress } from './settings';

type Props = { value: BridgeAddress; onChange: (address: BridgeAddress) => void };

/**
 * Lets the user choose whether a wireless bridge gets its address from the network or has a fixed one, and edit that.
 */
export function BridgeAddressForm({ value, onChange }: Props) {
  const t = I18n.t;
  // Switching the type replaces `ipType` alone, so a fixed address that was typed reappears after
  // a change to dynamic and back. A gateway missing from an edit is stored as an empty string.
  const { ipType, ip, mask, gateway } = value;
  return (
    <Card title={t('netBridgeMng.address')}>
      <Segments
        value={ipType}
        onChange={(next) => onChange({ ...value, ipType: next })}
        options={[
          { value: 'static', label: t('netBridgeMng.staticIp') },
          { value: 'dynamic', label: t('netBridgeMng.dynamicIp') },
        ]}
      />
      {ipType === 'dynamic' ? (
        <Text style={type.note}>{t('netBridgeMng.dhcpCannotBeTested')}</Text>
      ) : (
        <AddressFields
          value={{ ip, mask, gateway }}
          onChange={({ gateway: next = '', ...address }) => onChange({ ...value, ...address, gateway: next })}
          allowed={allowedInAddress}
        />
      )}
    </Card>
  );
}
