/*
 * Passes a typed VLAN on as bare digits, at most four characters long: "v20" arrives as "20", an
 * emptied field as "".
 */
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { I18n } from '#/core/text/I18n';

type Props = {
  vlan: string;
  title?: string;
  /** Whether it may be the default VLAN. */
  canSetVlan1?: boolean;
  onChange: (vlan: string) => void;
};

/**
 * `canSetVlan1` only picks the help text; "1" can be typed either way.
 */
export const VlanField = ({ vlan, title = 'VLAN', canSetVlan1, onChange }: Props) => (
  <Field label={title} help={I18n.t(`renderHighSetting2.${canSetVlan1 ? 'vlanHelp1' : 'vlanHelp'}`)}>
    <Input
      value={`${vlan}`}
      onChangeText={(text) => onChange(text.replace(/\D/g, ''))}
      keyboardType="number-pad"
      maxLength={4}
    />
  </Field>
);
