import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { addressKeyboard } from '#/components/form/AddressFields';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { getGateway, ipToLong, longToIp } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { CheckedField, DhcpPositionField, MaskField } from '#/features/sceneConfig';
import { withMask } from '#/model/scene/config/maskChoice';
import type { IpRange, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { countExcluded, excludeAddresses, moveTo } from './poolSums';

export type Pool = { ipRange: IpRange; dhcpPosition?: SceneBusinessItem['dhcpPosition'] };

/**
 * Asks how many addresses of the subnet are not given out. Keeps the typed text while it means the same number as the
 * range, such as an empty field for 0.
 */
function ExcludedInput({ ipRange, onChange }: { ipRange: IpRange; onChange: (range: IpRange) => void }) {
  const [typedText, setTypedText] = useState<string>();
  const count = countExcluded(ipRange);
  return (
    <Field label={I18n.t('NetSceneSmart.leftOut')} help={I18n.t('NetSceneSmart.leftOutHelp')}>
      <Input
        value={typedText !== undefined && Number(typedText) === count ? typedText : `${count}`}
        onChangeText={(text) => {
          if (/\D/.test(text)) return;
          setTypedText(text);
          onChange(excludeAddresses(ipRange, Number(text)));
        }}
        keyboardType="number-pad"
        maxLength={5}
      />
    </Field>
  );
}

/** Explains the pool. If it begins with the subnet, its first address is the gateway's, which no device gets. */
const helpFor = ({ ipaddr, netMask, ipNum }: IpRange) => {
  if (!ipaddr) return I18n.t('IpManager.poolGivesNone');
  if (ipaddr !== getGateway(ipaddr, netMask)) return I18n.t('NetSceneSmart.firstAddressHelp', { ipNum });
  const first = longToIp(ipToLong(ipaddr) + 1);
  return I18n.t('NetSceneSmart.gatewayFirst', { first, ipNum: Number(ipNum) - 1 });
};

type Props = {
  value: Pool;
  onChange: (change: Partial<Pool>) => void;
  /** Whether the user can choose which device gives out the addresses. */
  canSetDhcpPosition?: boolean;
};

/**
 * Asks which addresses the clients of a Wi-Fi or wired network get. Shows only the first address until a press
 * unfolds the fields for the netmask, for the number of addresses to leave out, and for the device that gives them out.
 * A new netmask makes the range begin with its subnet again.
 */
export function PoolFields({ value, onChange, canSetDhcpPosition }: Props) {
  const t = I18n.t;
  const { ipRange, dhcpPosition = 'GW' } = value;
  const [isOpen, setOpen] = useState(false);
  const setRange = (range: IpRange) => onChange({ ipRange: range });
  const changeMask = (length: number) => {
    const newRange = withMask(ipRange, length);
    setRange({ ...newRange, ipaddr: getGateway(ipRange.ipaddr, newRange.netMask) || ipRange.ipaddr });
  };
  return (
    <>
      <CheckedField
        label={t('NetSceneSmart.firstAddress')}
        help={helpFor(ipRange)}
        value={ipRange.ipaddr}
        rule="ip"
        onChangeText={(text) => setRange(moveTo(ipRange, text.trim()))}
        keyboardType={addressKeyboard}
      />
      {isOpen ? (
        <>
          <MaskField mask={ipRange.netMask} onChange={changeMask} />
          <ExcludedInput ipRange={ipRange} onChange={setRange} />
          {canSetDhcpPosition ? (
            <DhcpPositionField value={dhcpPosition} onChange={(next) => onChange({ dhcpPosition: next })} />
          ) : null}
        </>
      ) : null}
      <Press onlyShows onPress={() => setOpen(!isOpen)} aria-expanded={isOpen} style={styles.toggle}>
        <Text style={styles.link}>{t(isOpen ? 'NetSceneSmart.lessAddresses' : 'NetSceneSmart.moreAddresses')}</Text>
        <Iconfont name={isOpen ? 'shang' : 'xia'} size={18} color={Colors.primary5} />
      </Press>
    </>
  );
}

const styles = StyleSheet.create({
  toggle: { flexDirection: 'row', alignItems: 'center', gap: space.xs, minHeight: size.touch, marginBottom: -space.s },
  link: { ...type.label, color: Colors.primary5 },
});
