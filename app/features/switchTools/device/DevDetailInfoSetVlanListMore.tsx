import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { getImage } from '#/components/picture/getImage';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { useWayBack } from '#/components/screen/useWayBack';
import { PermittedVlans } from '#/components/switch/PermittedVlans';
import { SwitchPortPicker } from '#/components/switch/PortPickers';
import { PortTips } from '#/components/switch/PortTips';
import { ordersOf, panelOf, portsOf, markChosen } from '#/components/switch/panel';
import { showVlans } from '#/components/switch/switchPage';
import { useVlans } from '#/components/switch/useVlans';
import { VlanModeRow } from '#/components/switch/VlanModeRow';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { switchVlansKey } from '#/model/readKeys';
import type { ShownPort } from '#/model/switch/panelRows';
import { changesOf, faultOfPermitted, formOf, type PortForm, proposedVlans } from '#/model/switch/portForm';
import { isTrunk } from '#/model/switch/portState';
import type { VlanForm } from '#/model/switch/portVlans';
import { addVlan, faultOfCount, faultOfVlan } from '#/model/switch/vlans';
import { changeSwitch } from './changeSwitch';
import NewVlan from './NewVlan';
import { trackSwitch } from './trackSwitch';
import { putIntoVlans } from './vlanMembers';
import { chosenAfterPress, haveSameVlans, portsOfSameVlan, refusalToChoose, riskOfOtherVlans } from './vlanRules';

type Props = ScreenProps<'DevDetailInfoSetVlanListMore'>;

/** Puts ports into VLANs. */
export default function DevDetailInfoSetVlanListMore({ route }: Props) {
  return route.params.key === 'addVlan' ? <NewVlan route={route} /> : <PortVlans route={route} />;
}

/** Chooses ports on a picture of the switch, and sets the VLANs of all of them. */
function PortVlans({ route }: Pick<Props, 'route'>) {
  const t = I18n.t;
  const { item, isFep, fromNimbo, vlanItem } = route.params;
  const query = useVlans(route.params);
  const isManaged = query.data?.mode === 'MANAGE';
  const vlans = query.data?.vlans ?? [];
  const slots = panelOf(route.params);
  const ports = portsOf(slots);

  const [isShowPortTips, setShowPortTips] = useState(false);
  const [chosenPorts, setChosenPorts] = useState<ShownPort[]>([]);
  const [lastPort, setLastPort] = useState<ShownPort>();
  const [form, setForm] = useState<VlanForm>({ isTrunk: false, vlan: 1, permitted: '' });
  const [typedVlan, setTypedVlan] = useState(vlanItem ? `${vlanItem.vlanId}` : '');
  const [isChecked, setChecked] = useState(false);
  const triedForms = useRef<VlanForm[]>([]).current;

  /** Chooses these ports, and shows the settings of one of them in the form. */
  const choose = (nextPorts: ShownPort[], shownPort = nextPorts.at(-1)) => {
    setChosenPorts(nextPorts);
    if (!shownPort) return;
    const portForm = formOf(shownPort);
    setForm({ ...portForm, permitted: portForm.isTrunk ? proposedVlans(portForm, vlans, isFep) : portForm.permitted });
    if (!vlanItem) setTypedVlan(`${portForm.vlan}`);
  };
  const press = (port: ShownPort) => {
    const refusal = refusalToChoose(port, chosenPorts);
    if (refusal) return toast.showCenterTips(refusal);
    setLastPort(port);
    choose(chosenAfterPress(port, chosenPorts, ports));
  };
  const [firstPort] = chosenPorts;
  const isSeveral = chosenPorts.length > 1;
  const isOneVlan = !!firstPort?.vlan && chosenPorts.every((port) => `${port.vlan}` === `${firstPort.vlan}`);
  const sameVlanPorts = firstPort ? portsOfSameVlan(firstPort, ports) : [];

  const wantedForm = { ...form, vlan: Number(typedVlan) };
  const isNewVlan = !vlans.includes(wantedForm.vlan);
  const vlanFault = faultOfVlan(typedVlan) || (isNewVlan ? faultOfCount(vlans, isFep) : '');
  const before = firstPort && formOf(firstPort);
  const listFault =
    before && form.isTrunk
      ? faultOfPermitted({ ...before, ...wantedForm }, before, [...vlans, wantedForm.vlan], isFep)
      : undefined;

  const hasOtherVlans = (portForm: PortForm) => changesOf(portForm, { ...portForm, ...wantedForm }).vlan;
  // After a failed save some ports may have other VLANs than shown here.
  const isChanged = chosenPorts.some((port) => hasOtherVlans(formOf(port))) || (!!firstPort && triedForms.length > 0);

  const save = useWrite(
    async () => {
      if (isFep) trackSwitch(route.params, undefined, eventRecords.evSetFepValnAll);
      const isShown = await changeSwitch(route.params, 'vlanSet', async () => {
        if (isNewVlan) await addVlan(route.params, wantedForm.vlan);
        await putIntoVlans(route.params, chosenPorts, wantedForm, triedForms);
        showVlans(route.params, chosenPorts, wantedForm);
        trackSwitch(route.params, t('switch.vlanDiviSus'));
      });
      if (isShown !== undefined) route.params.getVlanList?.();
      return isShown;
    },
    switchVlansKey(item),
    (isShown) => {
      if (isShown === undefined) return;
      toast.showCenterTips(t(isShown ? 'switch.vlanDiviSus' : 'switch.vlanDiviSUsNoData'));
      back(route);
    },
  );
  useHeader({
    title: t('switch.vlanDivi'),
    subtitle: getDeviceName(item),
    onBack: useWayBack(route, isChanged && !save.isBusy),
    right: isManaged
      ? [
          { label: t('switch.vlanType'), icon: 'shuoming', onPress: () => setShowPortTips(true) },
          {
            label: t('switch.vlanID'),
            onPress: () => {
              trackSwitch(route.params, t('switch.vlanID'));
              navigate('DevDetailInfoSetVlanList', route.params);
            },
          },
        ]
      : undefined,
  });
  // While saving, the form keeps what is being saved.
  const change = (changes: Partial<VlanForm>) => !save.isBusy && setForm({ ...form, ...changes });
  const confirm = () => {
    setChecked(true);
    if (vlanFault || listFault) return;
    askToConfirm(riskOfOtherVlans(chosenPorts, wantedForm, route.params), save.run);
  };

  return (
    <Screen
      foot={
        isChanged ? (
          <Button type="primary" loading={save.isBusy} onPress={confirm}>
            {t('common.save')}
          </Button>
        ) : undefined
      }
    >
      <Reading query={query} failure={t('switch.vlansUnread')}>
        {({ mode }) => (
          <>
            <VlanModeRow device={route.params} mode={mode} onChanged={(newMode) => newMode === 'FOOL' && back(route)} />
            {isManaged ? (
              <SwitchPortPicker
                slots={markChosen(slots, chosenPorts)}
                selAlias={save.isBusy ? undefined : press}
                selNewPort={firstPort && lastPort}
                titleText={t('switch.portSele')}
                tags={t('switch.vlansApart')}
                fromNimbo={fromNimbo}
                sourceImg={getImage(t('imgPath.switch_DevDetailInfoSetVlanListMore_vlanTips'))}
                isSetVlan
              />
            ) : null}
          </>
        )}
      </Reading>
      {isManaged && firstPort ? (
        <Card title={t('switch.selectedPortNum', { count: chosenPorts.length, ports: ordersOf(chosenPorts) })}>
          {isOneVlan && (isSeveral || sameVlanPorts.length > 1) ? (
            <Button
              size="lm"
              style={styles.all}
              disabled={save.isBusy}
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
              value={form.isTrunk}
              onChange={(isTrunk) => {
                const permitted =
                  isTrunk && before ? proposedVlans({ ...before, ...form }, vlans, isFep) : form.permitted;
                change({ isTrunk, permitted });
              }}
            />
          </Field>
          <Field
            label={t(form.isTrunk ? 'switch.nativeVlan' : 'switch.accessVlan')}
            help={isNewVlan && !vlanFault ? t('switch.vlanIsNew') : undefined}
            error={isChecked && vlanFault ? vlanFault : undefined}
          >
            <Input
              value={typedVlan}
              onChangeText={setTypedVlan}
              placeholder="1-4094"
              keyboardType="number-pad"
              maxLength={4}
              editable={!save.isBusy}
            />
          </Field>
          {form.isTrunk ? (
            <PermittedVlans
              value={form.permitted}
              onChange={(permitted) => change({ permitted })}
              vlans={vlans}
              native={wantedForm.vlan}
              error={isChecked ? listFault : undefined}
            />
          ) : null}
          {form.isTrunk && chosenPorts.some(isTrunk) && !haveSameVlans(chosenPorts) ? (
            <Notice text={t('switch.vlanListsDiffer')} />
          ) : null}
        </Card>
      ) : null}
      <PortTips
        isOpen={isShowPortTips}
        title={t('switch.vlanType')}
        tips={[
          { picture: 'AccessTips', text: t('switch.accessTip') },
          { picture: 'TrunkTips', text: t('switch.trunkTip') },
        ]}
        onClosed={() => setShowPortTips(false)}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({ all: { width: 'auto', alignSelf: 'flex-start' } });
