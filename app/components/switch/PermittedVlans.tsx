import { useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { MultiSelectList } from '#/components/screen/MultiSelectList';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { numExTora, vlansIn } from '#/services/switch/vlanText';

type Props = {
  value: string;
  onChange: (value: string) => void;
  /** The switch's VLANs. */
  vlans: number[];
  /** The port's native VLAN. A trunk needs another one beside it. */
  native: number;
  error?: string;
};

/**
 * A field for the VLANs that a switch's port lets through, such as "1,10-20". The user types them, or marks them on a
 * sheet that lists all `vlans`. `native`: the port's own VLAN, beside which it needs others.
 */
export function PermittedVlans({ value, onChange, vlans, native, error }: Props) {
  const t = I18n.t;
  const needsMore = vlansIn(value).every((id) => id === native);
  const [isOpen, setOpen] = useState(false);
  /** Passes on the VLANs that are marked on the sheet, as a text. VLAN 1 stays, because it can't be taken away. */
  const changeMarked = (markedVlans: (string | number)[]) => {
    const removesVlan1 = vlansIn(value).includes(1) && !markedVlans.includes(1);
    if (removesVlan1) toast.showCenterTips(t('switch.vlanDelFail'));
    onChange(numExTora(removesVlan1 ? [1, ...markedVlans] : markedVlans));
  };
  return (
    <>
      <Field
        label={t('switch.permitVlan')}
        error={error}
        help={t(needsMore ? 'switch.trunkNeedsMore' : 'switch.permitVlanTip')}
        extra={
          <Press reach={12} onPress={() => setOpen(true)}>
            <Text style={styles.choose}>{t('switch.vlanChoose')}</Text>
          </Press>
        }
      >
        <Input
          value={value}
          // A Chinese keyboard has other commas.
          onChangeText={(text) => onChange(text.replace(/[，、]/g, ','))}
          // Sorts the VLANs, removes duplicates and corrects reversed ranges.
          onBlur={() => onChange(/^[\d,\s-]*$/.test(value) ? numExTora(vlansIn(value)) || value : value)}
          placeholder="1,10-20"
        />
      </Field>
      <ModalSheet isOpen={isOpen} position="bottom" label={t('switch.permitVlan')} onClosed={() => setOpen(false)}>
        {(close) => (
          <>
            <SheetHead title={t('switch.permitVlan')} onClose={close} />
            <ScrollView style={styles.list}>
              <MultiSelectList items={vlans} idOf={(id) => id} marked={vlansIn(value)} onChange={changeMarked}>
                {(id, mark) => <Row key={id} title={`VLAN ${id}`} {...mark} />}
              </MultiSelectList>
            </ScrollView>
          </>
        )}
      </ModalSheet>
    </>
  );
}

const styles = StyleSheet.create({
  choose: { ...type.label, color: Colors.primary5 },
  list: { flexGrow: 0, flexShrink: 1, paddingHorizontal: space.l, marginBottom: space.l },
});
