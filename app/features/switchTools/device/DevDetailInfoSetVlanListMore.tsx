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
import { lostWifis } from '#/components/switch/lostWifis';
import { PermittedVlans } from '#/components/switch/PermittedVlans';
import { SwitchPortPicker } from '#/components/switch/PortPickers';
import { PortTips } from '#/components/switch/PortTips';
import { asKnownNow, linkedOf, ordersOf, panelOf, portsOf, withChosen } from '#/components/switch/panel';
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
import { groupOf } from '#/model/switch/portGroup';
import { isCanSetPortTogether, isSetMediaType } from '#/model/switch/portRules';
import { isTrunk } from '#/model/switch/portState';
import type { VlanForm } from '#/model/switch/portVlans';
import { addVlan, faultOfCount, faultOfVlan } from '#/model/switch/vlans';
import { numExTora, vlansIn } from '#/services/switch/vlanText';
import { changeSwitch } from './changeSwitch';
import NewVlan from './NewVlan';
import { trackSwitch } from './trackSwitch';
import { putIntoVlans } from './vlanMembers';

type Props = ScreenProps<'DevDetailInfoSetVlanListMore'>;

/** Puts ports into VLANs. */
export default function DevDetailInfoSetVlanListMore({ route }: Props) {
  return route.params.key === 'addVlan' ? <NewVlan route={route} /> : <Membership route={route} />;
}

const sameList = (a: ShownPort, b: ShownPort) => numExTora(vlansIn(a.vlanList)) === numExTora(vlansIn(b.vlanList));

function Membership({ route }: Pick<Props, 'route'>) {
  const t = I18n.t;
  const { item, isFep, fromNimbo } = route.params;
  const query = useVlans(route.params);
  const [isShowPortTips, setShowPortTips] = useState(false);
  const isManaged = query.data?.mode === 'MANAGE';

  const slots = panelOf(route.params);
  const ports = portsOf(slots);
  const [chosenPorts, setChosen] = useState<ShownPort[]>([]);
  const [lastPort, setLast] = useState<ShownPort>();
  const [form, setForm] = useState<VlanForm>({ isTrunk: false, vlan: 1, permitted: '' });
  const [vlan, setVlan] = useState(route.params.vlanItem ? `${route.params.vlanItem.vlanId}` : '');
  const [isChecked, setChecked] = useState(false);
  const tried = useRef<VlanForm[]>([]).current;
  const vlans = query.data?.vlans ?? [];

  const choose = (nextPorts: ShownPort[], shownPort = nextPorts.at(-1)) => {
    setChosen(nextPorts);
    if (!shownPort) return;
    const portForm = formOf(shownPort);
    setForm({ ...portForm, permitted: portForm.isTrunk ? proposedVlans(portForm, vlans, isFep) : portForm.permitted });
    if (!route.params.vlanItem) setVlan(`${portForm.vlan}`);
  };
  const press = (port: ShownPort) => {
    const media = isSetMediaType(port);
    const together = isCanSetPortTogether(chosenPorts, port);
    if (!media.success) return toast.showCenterTips(media.msg);
    if (!together.isCanSet) return toast.showCenterTips(together.notCanMsg);
    const group = groupOf(port);
    const meant = group > 0 ? ports.filter((otherPort) => groupOf(otherPort) === group) : [port];
    const numbers = new Set(meant.map((otherPort) => otherPort.port));
    const otherPorts = chosenPorts.filter((otherPort) => !numbers.has(otherPort.port));
    setLast(port);
    choose(otherPorts.length === chosenPorts.length ? [...otherPorts, ...meant] : otherPorts);
  };
  const [firstPort] = chosenPorts;
  const isSeveral = chosenPorts.length > 1;
  const isOneVlan = !!firstPort?.vlan && chosenPorts.every((port) => `${port.vlan}` === `${firstPort.vlan}`);
  const ofSameVlan = ports.filter(
    (port) => `${port.vlan}` === `${firstPort?.vlan}` && groupOf(port) < 1 && isSetMediaType(port).success,
  );

  const wanted = { ...form, vlan: Number(vlan) };
  const isNew = !vlans.includes(wanted.vlan);
  const vlanFault = faultOfVlan(vlan) || (isNew ? faultOfCount(vlans, isFep) : '');
  const before = firstPort && formOf(firstPort);
  const listFault =
    before && form.isTrunk
      ? faultOfPermitted({ ...before, ...wanted }, before, [...vlans, wanted.vlan], isFep)
      : undefined;

  const isNewTo = (portForm: PortForm) => changesOf(portForm, { ...portForm, ...wanted }).vlan;
  // After a failed save some ports may have other VLANs than shown here.
  const isChanged = chosenPorts.some((port) => isNewTo(formOf(port))) || (!!firstPort && tried.length > 0);

  const save = useWrite(
    async () => {
      if (isFep) trackSwitch(route.params, undefined, eventRecords.evSetFepValnAll);
      const isShown = await changeSwitch(route.params, 'vlanSet', async () => {
        if (isNew) await addVlan(route.params, wanted.vlan);
        await putIntoVlans(route.params, chosenPorts, wanted, tried);
        showVlans(route.params, chosenPorts, wanted);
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
  const change = (changed: Partial<VlanForm>) => !save.isBusy && setForm({ ...form, ...changed });
  const confirm = () => {
    setChecked(true);
    if (vlanFault || listFault) return;
    const linked = linkedOf(chosenPorts, route.params);
    const uplink = asKnownNow(chosenPorts, route.params).some((port) => port.uplink);
    if (!uplink && !linked.length) return save.run();
    const risk = uplink
      ? t('switch.swConnBoktaTip1')
      : t('switch.vlanAttention', { count: linked.length, ports: ordersOf(linked) });
    askToConfirm([risk, lostWifis(route.params, chosenPorts.map(formOf), wanted)].filter(Boolean).join('\n'), save.run);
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
        {({ mode: current }) => (
          <>
            <VlanModeRow device={route.params} mode={current} onChanged={(mode) => mode === 'FOOL' && back(route)} />
            {isManaged ? (
              <SwitchPortPicker
                slots={withChosen(slots, chosenPorts)}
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
          {isOneVlan && (isSeveral || ofSameVlan.length > 1) ? (
            <Button
              size="lm"
              style={styles.all}
              disabled={save.isBusy}
              onPress={() => (isSeveral ? choose([]) : choose(ofSameVlan, firstPort))}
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
            help={isNew && !vlanFault ? t('switch.vlanIsNew') : undefined}
            error={isChecked && vlanFault ? vlanFault : undefined}
          >
            <Input
              value={vlan}
              onChangeText={setVlan}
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
              native={wanted.vlan}
              error={isChecked ? listFault : undefined}
            />
          ) : null}
          {form.isTrunk && chosenPorts.some(isTrunk) && !chosenPorts.every((port) => sameList(port, firstPort)) ? (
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
