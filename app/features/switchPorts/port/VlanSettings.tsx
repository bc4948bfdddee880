import { StyleSheet, View } from 'react-native';
import { askName } from '#/components/overlay/askName';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Segments } from '#/components/screen/Segments';
import { PermittedVlans } from '#/components/switch/PermittedVlans';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { VlanModeRow } from '#/components/switch/VlanModeRow';
import { space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import type { useRead } from '#/core/useRead';
import { switchVlansKey } from '#/model/readKeys';
import { type PortForm, proposedVlans } from '#/model/switch/portForm';
import { addVlan, faultOfCount, faultOfNewVlan, type SwitchVlans } from '#/model/switch/vlans';
import { trackPort } from './shownPort';

type Props = {
  device: SwitchScreenParams;
  query: ReturnType<typeof useRead<SwitchVlans>>;
  form: PortForm;
  onChange: (change: Partial<PortForm>) => void;
  error?: string;
};

/**
 * Lets the user set the VLANs of a port: one (access) or several (trunk). He can also add a VLAN to the switch. If the
 * switch manages no VLANs, he can only change that. `query`: the VLANs of the switch.
 */
export function VlanSettings({ device, query, form, onChange, error }: Props) {
  const t = I18n.t;
  const { item, isFep } = device;
  const keys = switchVlansKey(item);
  const add = useWrite(
    (vlan: string) => addVlan(device, Number(vlan)),
    keys,
    () => {
      trackPort(device, t('switch.portAddVlanSus'));
      toast.showCenterTips(t('common.addSuccess'));
    },
  );
  /**
   * Asks for the number of a new VLAN, and adds it to the switch. If that has too many already, only says so. `vlans`:
   * those that it has.
   */
  const askVlan = (vlans: number[]) => {
    const fault = faultOfCount(vlans, isFep);
    if (fault) return toast.showCenterTips(fault);
    const check = (text: string) => faultOfNewVlan(text, vlans, isFep);
    // `id` contains the VLANs, so that the next question starts empty.
    askName({
      title: t('switch.addVlan'),
      act: t('common.add'),
      id: `${item.serialNumber} ${vlans}`,
      name: '',
      check,
      onConfirm: add.run,
    });
  };

  /**
   * Draws the form for a switch that manages VLANs: whether the port carries one VLAN (access) or several (trunk), and
   * which. A row below adds a VLAN to the switch.
   */
  const renderSettings = ({ vlans }: SwitchVlans) => (
    <View style={styles.part}>
      <Card title={t('switch.portVlan')}>
        <Field label={t('switch.vlanType')}>
          <Segments
            options={[
              { value: false, label: 'Access' },
              { value: true, label: 'Trunk' },
            ]}
            value={form.isTrunk}
            onChange={(isTrunk) =>
              onChange({ isTrunk, ...(isTrunk && !form.isTrunk && { permitted: proposedVlans(form, vlans, isFep) }) })
            }
          />
        </Field>
        {form.isTrunk ? (
          <PermittedVlans
            value={form.permitted}
            onChange={(permitted) => onChange({ permitted })}
            vlans={vlans}
            native={form.vlan}
            error={error}
          />
        ) : null}
      </Card>
      <Rows>
        <Row
          title={t(form.isTrunk ? 'switch.nativeVlan' : 'switch.accessVlan')}
          value={`VLAN ${form.vlan}`}
          onPress={() => {
            trackPort(device, '单端口vlan修改', eventRecords.evSetFepVlanPort);
            navigate('DevDetailInfoSetVlan', {
              ...device,
              vlanValue: form.vlan,
              setVlanObj: (vlan) => onChange({ vlan }),
            });
          }}
        />
        <Row title={t('switch.addVlan')} disabled={add.isBusy} onPress={() => askVlan(vlans)} />
      </Rows>
    </View>
  );

  return (
    <Reading query={query} failure={t('switch.vlansUnread')}>
      {(data) => (data.mode === 'MANAGE' ? renderSettings(data) : <VlanModeRow device={device} mode={data.mode} />)}
    </Reading>
  );
}

const styles = StyleSheet.create({ part: { gap: space.m } });
