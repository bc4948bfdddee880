import { useEffect, useRef } from 'react';
import { type BlurEvent, Keyboard, type TextInput } from 'react-native';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { I18n } from '#/core/text/I18n';
import { type Pool, PoolFields } from './PoolFields';

type Range = Pool & { vlan: string };

type Props = {
  value: Range;
  onChange: (change: Partial<Range>) => void;
  /** Called when the user leaves the field after entering another VLAN. */
  onEndEditingVlan?: (vlan: string) => void;
  /** Whether it may be the default VLAN, which has its addresses already. */
  canSetVlan1?: boolean;
  /** Whether the user can choose which device gives out the addresses. */
  canSetDhcpPosition?: boolean;
};

type VlanProps = Pick<Props, 'canSetVlan1' | 'onEndEditingVlan'> & {
  vlan: string;
  onChange: (vlan: string) => void;
};

/**
 * Shows a field for the VLAN. Calls `onEndEditingVlan` when the user leaves the field with another VLAN than before.
 */
function VlanInput({ vlan, canSetVlan1, onEndEditingVlan, onChange }: VlanProps) {
  const input = useRef<TextInput>(null);
  const reportedVlan = useRef(vlan);
  useEffect(() => {
    // Hiding the keyboard doesn't leave the field, so do it here.
    const listener = Keyboard.addListener('keyboardDidHide', () => input.current?.blur());
    return () => listener.remove();
  }, []);
  const endEditing = ({ nativeEvent }: BlurEvent) => {
    // In a browser, a press on something else leaves the field before it counts, and a question would swallow it. "Save"
    // asks in any case.
    if ((nativeEvent as { relatedTarget?: unknown }).relatedTarget) return;
    if (vlan !== reportedVlan.current) onEndEditingVlan?.(vlan);
    reportedVlan.current = vlan;
  };
  return (
    <Field label="VLAN" help={I18n.t(canSetVlan1 ? 'renderHighSetting2.vlanHelp1' : 'NetSceneSmart.vlanHelp')}>
      <Input
        ref={input}
        value={vlan}
        onChangeText={(text) => onChange(text.replace(/\D/g, ''))}
        onBlur={endEditing}
        keyboardType="number-pad"
        maxLength={4}
      />
    </Field>
  );
}

/** Fields for the VLAN of a Wi-Fi or wired network and the addresses of its clients. */
export function VlanIpRangeInput({ value, onChange, canSetDhcpPosition, ...vlanProps }: Props) {
  const { vlan } = value;
  return (
    <Card>
      <VlanInput {...vlanProps} vlan={vlan} onChange={(newVlan) => onChange({ vlan: newVlan })} />
      {vlan === '1' ? null : <PoolFields {...{ value, onChange, canSetDhcpPosition }} />}
    </Card>
  );
}
