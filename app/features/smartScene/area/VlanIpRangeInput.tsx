import { useEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, Text, type TextInput } from 'react-native';
import { addressKeyboard } from '#/components/form/AddressFields';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Segments } from '#/components/screen/Segments';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { getGateway } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { CheckedField, MaskField, withMask } from '#/features/sceneConfig';
import type { IpRange, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { beginAt, leaveOut, leftOut } from './poolSums';

type Range = { vlan: string; ipRange: IpRange; dhcpPosition?: SceneBusinessItem['dhcpPosition'] };

type Props = {
  value: Range;
  onChange: (change: Partial<Range>) => void;
  /** Another VLAN has been typed, and the user goes on. */
  onEndEditingVlan?: (vlan: string) => void;
  vlanTitle?: string;
  /** The addresses are no matter of the user's. */
  isVlanOnly?: boolean;
  /** It may be the network's own VLAN, which has its addresses already. */
  canSetVlan1?: boolean;
  /** It can be chosen who gives the addresses out. */
  canSetDhcpPosition?: boolean;
};

type VlanProps = Pick<Props, 'vlanTitle' | 'canSetVlan1' | 'onEndEditingVlan'> & {
  vlan: string;
  onChange: (vlan: string) => void;
};

function VlanInput({ vlan, vlanTitle = 'VLAN', canSetVlan1, onEndEditingVlan, onChange }: VlanProps) {
  const input = useRef<TextInput>(null);
  const last = useRef(vlan);
  useEffect(() => {
    // Where the keyboard can be put away, the field would go on waiting for it.
    const listener = Keyboard.addListener('keyboardDidHide', () => input.current?.blur());
    return () => listener.remove();
  }, []);
  const end = () => {
    if (vlan !== last.current) onEndEditingVlan?.(vlan);
    last.current = vlan;
  };
  return (
    <Field label={vlanTitle} help={I18n.t(canSetVlan1 ? 'renderHighSetting2.vlanHelp1' : 'NetSceneSmart.vlanHelp')}>
      <Input
        ref={input}
        value={vlan}
        onChangeText={(text) => onChange(text.replace(/\D/g, ''))}
        onBlur={end}
        keyboardType="number-pad"
        maxLength={4}
      />
    </Field>
  );
}

/** The field keeps what was typed as long as it says the same as the range. */
function LeftOutInput({ ipRange, onChange }: { ipRange: IpRange; onChange: (range: IpRange) => void }) {
  const [typed, setTyped] = useState<string>();
  const count = leftOut(ipRange);
  return (
    <Field label={I18n.t('NetSceneSmart.leftOut')} help={I18n.t('NetSceneSmart.leftOutHelp')}>
      <Input
        value={typed !== undefined && Number(typed) === count ? typed : `${count}`}
        onChangeText={(text) => {
          if (/\D/.test(text)) return;
          setTyped(text);
          onChange(leaveOut(ipRange, Number(text)));
        }}
        keyboardType="number-pad"
        maxLength={5}
      />
    </Field>
  );
}

/** A business's VLAN, and the addresses that its clients get. */
export function VlanIpRangeInput({ value, onChange, isVlanOnly, canSetDhcpPosition, ...vlanProps }: Props) {
  const t = I18n.t;
  const { vlan, ipRange, dhcpPosition = 'GW' } = value;
  const [isOpen, setOpen] = useState(false);
  const set = (range: IpRange) => onChange({ ipRange: range });
  const changeMask = (length: number) => {
    const next = withMask(ipRange, length);
    set({ ...next, ipaddr: getGateway(ipRange.ipaddr, next.netMask) || ipRange.ipaddr });
  };
  return (
    <Card>
      <VlanInput {...vlanProps} vlan={vlan} onChange={(next) => onChange({ vlan: next })} />
      {isVlanOnly || vlan === '1' ? null : (
        <>
          <CheckedField
            label={t('NetSceneSmart.firstAddress')}
            help={t('NetSceneSmart.firstAddressHelp', { ipNum: ipRange.ipNum })}
            value={ipRange.ipaddr}
            rule="ip"
            onChangeText={(text) => set(beginAt(ipRange, text.trim()))}
            keyboardType={addressKeyboard}
            maxLength={15}
          />
          {isOpen ? (
            <>
              <MaskField mask={ipRange.netMask} onChange={changeMask} />
              <LeftOutInput ipRange={ipRange} onChange={set} />
              {canSetDhcpPosition ? (
                <Field label={t('renderHighSetting2.dhcpPosition')}>
                  <Segments
                    value={dhcpPosition}
                    onChange={(next) => onChange({ dhcpPosition: next })}
                    options={[
                      { value: 'GW', label: t('picture.gateway') },
                      { value: 'SW', label: t('picture.switch') },
                    ]}
                  />
                </Field>
              ) : null}
            </>
          ) : null}
          <Press onPress={() => setOpen(!isOpen)} aria-expanded={isOpen} style={styles.toggle}>
            <Text style={styles.link}>{t(isOpen ? 'NetSceneSmart.lessAddresses' : 'NetSceneSmart.moreAddresses')}</Text>
            <Iconfont name={isOpen ? 'shang' : 'xia'} size={18} color={Colors.primary5} />
          </Press>
        </>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  toggle: { flexDirection: 'row', alignItems: 'center', gap: space.xs, minHeight: size.touch, marginBottom: -space.s },
  link: { ...type.label, color: Colors.primary5 },
});
