import { StyleSheet } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Segments } from '#/components/screen/Segments';
import { PermittedVlans } from '#/components/switch/PermittedVlans';
import { ordersOf } from '#/components/switch/panel';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { isTrunk } from '#/model/switch/portState';
import type { usePortVlanForm } from './usePortVlanForm';
import { haveSameVlans, portsOfSameVlan } from './vlanRules';

type Props = {
  form: ReturnType<typeof usePortVlanForm>;
  firstPort: ShownPort;
  /** All ports of the switch. */
  ports: ShownPort[];
  /** The VLANs that the switch has. */
  vlans: number[];
  /** Whether the form says what is wrong with it: only after the user has pressed "Save". */
  showsFaults: boolean;
  /** While the form is saved, it can't be changed. */
  isBusy: boolean;
};

/**
 * The form for the VLANs of the chosen ports: one VLAN (access) or several (trunk). If the chosen ports have the same
 * VLAN, a button stands above the form. After the choice of one port, it chooses all ports of that VLAN; after the
 * choice of several, it chooses none.
 */
export function PortVlanCard({ form, firstPort, ports, vlans, showsFaults, isBusy }: Props) {
  const t = I18n.t;
  const { chosenPorts, choose, wantedForm, isNewVlan, vlanFault, permittedFault } = form;
  const isSeveral = chosenPorts.length > 1;
  const isOneVlan = !!firstPort.vlan && chosenPorts.every((port) => `${port.vlan}` === `${firstPort.vlan}`);
  const sameVlanPorts = portsOfSameVlan(firstPort, ports);
  return (
    <Card title={t('switch.selectedPortNum', { count: chosenPorts.length, ports: ordersOf(chosenPorts) })}>
      {isOneVlan && (isSeveral || sameVlanPorts.length > 1) ? (
        <Button
          size="lm"
          style={styles.all}
          disabled={isBusy}
          onPress={() => (isSeveral ? choose([]) : choose(sameVlanPorts, firstPort))}
        >
          {t(isSeveral ? 'switch.vlanPortCancel' : 'switch.allSelectVlanPort', { vlanNumEn: firstPort.vlan })}
        </Button>
      ) : null}
      <Field label={t('switch.vlanType')}>
        <Segments
          options={[
            { value: false, label: 'Access' },
            { value: true, label: 'Trunk' },
          ]}
          value={wantedForm.isTrunk}
          onChange={(newValue) => !isBusy && form.setTrunk(newValue)}
        />
      </Field>
      <Field
        label={t(wantedForm.isTrunk ? 'switch.nativeVlan' : 'switch.accessVlan')}
        help={isNewVlan && !vlanFault ? t('switch.vlanIsNew') : undefined}
        error={showsFaults && vlanFault ? vlanFault : undefined}
      >
        <Input
          value={form.typedVlan}
          onChangeText={form.setTypedVlan}
          placeholder="1-4094"
          keyboardType="number-pad"
          maxLength={4}
          editable={!isBusy}
        />
      </Field>
      {wantedForm.isTrunk ? (
        <PermittedVlans
          value={wantedForm.permitted}
          onChange={(permitted) => !isBusy && form.setPermitted(permitted)}
          vlans={vlans}
          native={wantedForm.vlan}
          error={showsFaults ? permittedFault : undefined}
        />
      ) : null}
      {wantedForm.isTrunk && chosenPorts.some(isTrunk) && !haveSameVlans(chosenPorts) ? (
        <Notice text={t('switch.vlanListsDiffer')} />
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({ all: { width: 'auto', alignSelf: 'flex-start' } });
