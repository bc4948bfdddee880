import { useState } from 'react';
import { type Address, AddressFields, addressKeyboard } from '#/components/form/AddressFields';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm, askToSave } from '#/components/overlay/askToConfirm';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { SwitchPortPicker } from '#/components/switch/PortPickers';
import { latestOf, markChosen, panelOf, portsOf } from '#/components/switch/panel';
import { backToSwitchPage, refreshSwitch } from '#/components/switch/switchPage';
import { leftoverOf, useWrite } from '#/core/changes/useWrite';
import { CompareTwoObj } from '#/core/helpers/data';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { portTitle } from '#/model/switch/portPlace';
import { isLinked } from '#/model/switch/portState';
import type { L3InterfaceEntry } from '#/services/switch/webApi/switchCommand';
import { useLostRoutes } from '../staticRoutes/useLostRoutes';
import { storeInterface } from './changeInterface';
import {
  entryOf,
  formOf,
  type InterfaceForm,
  interfaceFault,
  isWayIn,
  routedPortFault,
  routedPortRisk,
} from './interfaceForm';
import { isSame, layer3Key, type VlanChoice } from './interfaces';

/** Returns the VLAN's name with its number, because names need not be unique. */
const labelOf = ({ vlanId, vlanName }: VlanChoice) =>
  vlanName === `VLAN${vlanId}` ? vlanName : `${vlanName} (VLAN ${vlanId})`;

type PartProps = { form: InterfaceForm; change: (change: Partial<InterfaceForm>) => void };

/** The fields for the interface's DHCP server: the first address that it gives, how many it gives, and for how long. */
function PoolFields({ form, change }: PartProps) {
  const t = I18n.t;
  // For each field: its name in the form, the key of its label, an example, and how long its text may be.
  const fields = [
    ['startIp', 'IpManager.startIp', '192.168.10.2', 15],
    ['ipNum', 'switch.l3PoolNumber', '100', 8],
    ['leasetime', 'switch.l3Lease', '480', 8],
  ] as const;
  return fields.map(([name, label, placeholder, maxLength]) => (
    <Field key={name} label={t(label)} required>
      <Input
        value={form[name]}
        onChangeText={(text) => change({ [name]: text.trim() })}
        placeholder={placeholder}
        keyboardType={name === 'startIp' ? addressKeyboard : 'number-pad'}
        maxLength={maxLength}
      />
    </Field>
  ));
}

type VlanProps = { vlans: VlanChoice[]; chosenVlan?: VlanChoice; onChoose: (vlanId: number) => void };

/** Lets the user choose the VLAN of a new interface from a list. */
function VlanPicker({ vlans, chosenVlan, onChoose }: VlanProps) {
  const [isOpen, setOpen] = useState(false);
  const title = chosenVlan ? labelOf(chosenVlan) : I18n.t('switch.selectVlanTips');
  return (
    <>
      <Rows>
        <Row title="VLAN" value={title} onPress={() => setOpen(true)} />
      </Rows>
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={title}
        initItem={chosenVlan && labelOf(chosenVlan)}
        dataList={vlans.map(labelOf)}
        onCloseModal={(isConfirmed, choice) => {
          setOpen(false);
          const vlan = vlans.find((otherVlan) => labelOf(otherVlan) === choice?.selectChannel);
          if (isConfirmed && vlan) onChoose(vlan.vlanId);
        }}
      />
    </>
  );
}

/**
 * A form that adds a layer-3 interface to a switch, or changes one (`l3Config`): its VLAN or port, its addresses, and
 * whether it gives addresses by DHCP. Its VLAN or port can't be changed later.
 */
export default function DevDetailL3ConfigAdd({ route }: ScreenProps<'DevDetailL3ConfigAdd'>) {
  const t = I18n.t;
  const { network, item, fromNimbo, productType, portListArr, routeAbility, vlanList, l3ConfigList, l3Config } =
    route.params;
  const [slots] = useState(() => panelOf(route.params));
  const [openedForm] = useState(() => formOf(l3Config, vlanList.length > 0));
  const [form, setForm] = useState(openedForm);
  const [lastPort, setLastPort] = useState<ShownPort>();
  const [isChecked, setChecked] = useState(false);
  const change = (newValues: Partial<InterfaceForm>) => setForm((currentForm) => ({ ...currentForm, ...newValues }));
  const isStatic = form.networkType === 'static';
  const vlan = vlanList.find(({ vlanId }) => vlanId === form.vlanId);

  /** Sets whether the interface is on a VLAN ("svi") or on a port ("route"). */
  const changeType = (iftype: string) => {
    if (!vlanList.length) return toast.showCenterTips(t('switch.l3UnfoundVlanTips'));
    change({ iftype });
  };
  /** Chooses the pressed port for the interface, or takes the choice back. Says why if it can't have one. */
  const press = (port: ShownPort) => {
    const [currentPort = port] = latestOf([port], route.params);
    const reason = routedPortFault(currentPort, l3ConfigList);
    if (reason) return toast.showCenterTips(reason);
    const isChosen = form.port === port.port;
    askToConfirm(isChosen ? undefined : routedPortRisk(currentPort), () => {
      change({ port: isChosen ? undefined : port.port });
      setLastPort(port);
    });
  };
  const otherEntries = l3ConfigList.filter((entry) => !l3Config || !isSame(entry, l3Config));
  /** Opens the list of further addresses, which hands its changes back to this form. */
  const editSecondary = () => {
    const newName = form.iftype === 'svi' ? vlan?.vlanName : lastPort && portTitle(lastPort);
    const name = l3Config?.l3Name ?? newName ?? form.ipAddr;
    navigate('DevDetailL3ConfigSecondIp', {
      network,
      name,
      secondaryIps: form.secondaryIps,
      l3ConfigList: [
        ...otherEntries,
        { iftype: form.iftype, ipaddr: form.ipAddr, netmask: form.mask, proto: form.networkType, l3Name: name },
      ],
      getFinalData: (secondaryIps = []) => change({ secondaryIps }),
    });
  };

  const warnOfLostRoutes = useLostRoutes(route.params);
  // After a failed save the switch may hold other values than the form.
  const isRepeated = !!leftoverOf(route.key);
  /**
   * Saves the interface and closes the screen. If the switch was reached on site at its old address (`leavesAddress`),
   * the switch's page looks for it anew, and comes to the front.
   */
  const write = useWrite(
    async () => {
      trackEvent(eventRecords.evSwitchSaveL3Config, { fromNimbo }, { network, item, productType });
      const result = await storeInterface(route.params, portListArr, form, l3Config, isRepeated);
      if (result.leavesAddress) void refreshSwitch();
      return result;
    },
    layer3Key(item),
    ({ leavesAddress }) => (leavesAddress ? backToSwitchPage() : back(route)),
  );

  const isTouched = !CompareTwoObj(form, openedForm);
  useHeader({
    title: t(l3Config ? 'switch.l3EditInterface' : 'switch.addL3'),
    subtitle: l3Config?.l3Name ?? getDeviceName(item),
    onBack: useWayBack(route, isTouched && !write.isBusy),
  });

  /** Returns what the user should know before he saves the interface. Some of the texts may be empty. */
  const warningsFor = (newEntry: L3InterfaceEntry): string[] => {
    if (l3Config) {
      const hasOtherMask = l3Config.netmask !== form.mask;
      const losesWayIn = isWayIn(l3Config, item.ip) && (!isWayIn(newEntry, item.ip) || hasOtherMask);
      return [losesWayIn ? t('switch.l3WayIn', { ip: item.ip }) : '', warnOfLostRoutes(l3Config, newEntry)];
    }
    const port = form.iftype === 'route' && portsOf(slots).find((otherPort) => otherPort.port === form.port);
    return port && isLinked(port) ? [t('switch.l3PortInUse', { portName: portTitle(port) })] : [];
  };
  /** Says what is wrong with the form, or asks about the warnings and saves it. */
  const save = () => {
    setChecked(true);
    const fault = interfaceFault(form, otherEntries, routeAbility);
    if (fault) return tell('common.notice', fault, [{ text: t('common.gotit') }]);
    askToSave(warningsFor(entryOf(form)).filter(Boolean).join('\n'), write.run);
  };

  return (
    <Screen
      isLocked={write.isBusy}
      foot={
        <Button type="primary" loading={write.isBusy} disabled={!!l3Config && !isTouched && !isRepeated} onPress={save}>
          {t('common.save')}
        </Button>
      }
    >
      {l3Config ? null : (
        <>
          <Card title={t('switch.l3Kind')}>
            <Segments
              value={form.iftype}
              onChange={changeType}
              options={[
                { value: 'svi', label: 'SVI' },
                { value: 'route', label: t('switch.l3Route') },
              ]}
            />
          </Card>
          {form.iftype === 'svi' ? (
            <VlanPicker vlans={vlanList} chosenVlan={vlan} onChoose={(vlanId) => change({ vlanId })} />
          ) : (
            <SwitchPortPicker
              slots={markChosen(
                slots,
                portsOf(slots).filter(({ port }) => port === form.port),
              )}
              titleText={t('switch.portSele')}
              selAlias={press}
              selNewPort={lastPort}
              fromNimbo={fromNimbo}
            />
          )}
        </>
      )}
      <Card title={t('switch.l3NetworkType')}>
        <Segments
          value={form.networkType}
          onChange={(networkType) => change({ networkType })}
          options={[
            { value: 'static', label: t('switch.l3StaticIp') },
            { value: 'dhcp', label: t('switch.l3DhcpIp') },
          ]}
        />
        {isStatic ? (
          <AddressFields
            value={{ ip: form.ipAddr, mask: form.mask }}
            isChecked={isChecked}
            onChange={({ ip, mask }: Address) => change({ ipAddr: ip, mask })}
          />
        ) : null}
      </Card>
      {isStatic ? (
        <Rows>
          {routeAbility?.support_secondary_ip === false ? null : (
            <Row title={t('switch.l3SecondaryIp')} value={form.secondaryIps.length} onPress={editSecondary} />
          )}
          <SwitchRow
            title={t('switch.l3DhcpServer')}
            note={t('switch.l3DhcpServerTip')}
            value={form.enableDhcp}
            onChange={(enableDhcp) => change({ enableDhcp })}
          />
        </Rows>
      ) : null}
      {isStatic && form.enableDhcp ? (
        <Card>
          <PoolFields form={form} change={change} />
        </Card>
      ) : null}
    </Screen>
  );
}
