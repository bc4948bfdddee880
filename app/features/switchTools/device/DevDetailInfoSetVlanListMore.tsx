/*
 * Reads the switch's VLANs and panel, gathers a choice of ports and a wanted VLAN in one form
 * object, and writes both in one save. A press on the picture has to pass the rules for choosing
 * before it reaches the form; the picture, the card below it and the save button then follow from
 * what the form holds. Saving keeps a fixed order: look for faults, ask about the risk, write,
 * tell the other pages, close. The route's key ties a failed save to the next try.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { getImage } from '#/components/picture/getImage';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { SwitchPortPicker } from '#/components/switch/PortPickers';
import { PortTips } from '#/components/switch/PortTips';
import { markChosen, panelOf, portsOf } from '#/components/switch/panel';
import { showVlans } from '#/components/switch/switchPage';
import { useVlans } from '#/components/switch/useVlans';
import { VlanModeRow } from '#/components/switch/VlanModeRow';
import { sayHalfMade } from '#/core/changes/ensureSuccess';
import { leftoverOf, useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { switchVlansKey } from '#/model/readKeys';
import type { ShownPort } from '#/model/switch/panelRows';
import { addVlan } from '#/model/switch/vlans';
import { changeSwitch } from './changeSwitch';
import NewVlan from './NewVlan';
import { PortVlanCard } from './PortVlanCard';
import { trackSwitch } from './trackSwitch';
import { usePortVlanForm } from './usePortVlanForm';
import { putIntoVlans } from './vlanMembers';
import { chosenAfterPress, refusalToChoose, riskOfOtherVlans } from './vlanRules';

type Props = ScreenProps<'DevDetailInfoSetVlanListMore'>;

/** Puts ports into VLANs. Opened with the key "addVlan", it only adds a VLAN to the switch. */
export default function DevDetailInfoSetVlanListMore({ route }: Props) {
  // Each branch is a component of its own, so each runs its own hooks, and this choice can't upset
  // their order.
  return route.params.key === 'addVlan' ? <NewVlan route={route} /> : <PortVlans route={route} />;
}

/**
 * Lets the user choose ports on a picture of the switch, and set the VLANs of all of them at once. A switch that is
 * plug and play ("FOOL") has no VLANs: there he can only change that.
 */
function PortVlans({ route }: Pick<Props, 'route'>) {
  const t = I18n.t;
  const { item, isFep, fromNimbo, getVlanList } = route.params;
  const query = useVlans(route.params);
  // False until the VLANs have been read, too, so the header's buttons, the port picker and the
  // card stay away until the mode is known.
  const isManaged = query.data?.mode === 'MANAGE';
  const vlans = query.data?.vlans ?? [];
  const slots = panelOf(route.params);
  const ports = portsOf(slots);

  const form = usePortVlanForm(route.params, vlans);
  const { chosenPorts, wantedForm } = form;
  // Undefined while nothing is chosen; the code below uses it as the sign that there is a choice.
  const [firstPort] = chosenPorts;
  // After a failed save, ports may have other VLANs than shown here.
  const isRepeated = !!leftoverOf(route.key);
  // After a failed save the form may equal what is shown and so count as unchanged. Choosing a
  // port is then enough to bring the save button back, so that the same values can be sent again.
  const isChanged = form.isChanged || (!!firstPort && isRepeated);
  // Keeps its port even when the card empties the choice. The picker therefore gets it only while
  // `firstPort` exists.
  const [lastPort, setLastPort] = useState<ShownPort>();
  const [showsFaults, setShowsFaults] = useState(false);
  const [isExplaining, setExplaining] = useState(false);
  const press = (port: ShownPort) => {
    const refusal = refusalToChoose(port, chosenPorts);
    // A refused press changes neither the choice nor `lastPort`; the user only sees the reason.
    if (refusal) return toast.showCenterTips(refusal);
    setLastPort(port);
    form.choose(chosenAfterPress(port, chosenPorts, ports));
  };

  /**
   * Adds the VLAN if the switch doesn't have it yet, puts the chosen ports into it, and has the switch's page read them
   * again. Then closes the screen, and says whether that page shows the change (`isShown`).
   */
  const save = useWrite(
    async () => {
      // Stands before the write, so a save that fails afterwards is recorded as well.
      if (isFep) trackSwitch(route.params, undefined, eventRecords.evSetFepValnAll);
      const isShown = await changeSwitch(route.params, 'vlanSet', async () => {
        // The VLAN has to come before its ports. If the switch has 1 and 20 and the user wants 30,
        // then 30 is added first; if that fails, no port has been touched.
        if (form.isNewVlan) await addVlan(route.params, wantedForm.vlan);
        // A failure here can leave a new VLAN on the switch without its ports, so the handler is
        // told whether one was added.
        await putIntoVlans(route.params, chosenPorts, wantedForm, isRepeated).catch(sayHalfMade(form.isNewVlan));
        // Belongs inside the change: `changeSwitch` reports the change to the switch's page only
        // after this callback has ended.
        showVlans(route.params, chosenPorts, wantedForm);
        trackSwitch(route.params, t('switch.vlanDiviSus'));
      });
      // Reached only after a successful change, and not awaited: the screen doesn't stay open for
      // the opener's reading.
      getVlanList?.();
      return isShown;
    },
    switchVlansKey(item),
    (isShown) => {
      // Both texts report success, because a failed change throws before this. False only means
      // that the switch's page doesn't show the new state yet.
      toast.showCenterTips(t(isShown ? 'switch.vlanDiviSus' : 'switch.vlanDiviSUsNoData'));
      back(route);
    },
  );
  const confirm = () => {
    // Stays set from the first press on, so the card's messages follow each correction while the
    // user types.
    setShowsFaults(true);
    if (form.vlanFault || form.permittedFault) return;
    askToConfirm(riskOfOtherVlans(chosenPorts, wantedForm, route.params), save.run);
  };

  const openVlans = () => {
    trackSwitch(route.params, t('switch.vlanID'));
    // The list screen gets the same parameters, `getVlanList` included, so it can have the opener
    // read again, too.
    navigate('DevDetailInfoSetVlanList', route.params);
  };
  useHeader({
    title: t('switch.vlanDivi'),
    subtitle: getDeviceName(item),
    onBack: useWayBack(route, isChanged && !save.isBusy),
    right: isManaged
      ? [
          { label: t('switch.vlanType'), icon: 'shuoming', onPress: () => setExplaining(true) },
          { label: t('switch.vlanID'), onPress: openVlans },
        ]
      : undefined,
  });
  // While a save runs, the picker gets no press handler, so the choice can't change under it. A
  // change of the mode to "FOOL" closes the screen, as no ports can be chosen then.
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
        <PortVlanCard {...{ form, firstPort, ports, vlans, showsFaults }} isBusy={save.isBusy} />
      ) : null}
      <PortTips
        isOpen={isExplaining}
        title={t('switch.vlanType')}
        tips={[
          { picture: 'AccessTips', text: t('switch.accessTip') },
          { picture: 'TrunkTips', text: t('switch.trunkTip') },
        ]}
        onClosed={() => setExplaining(false)}
      />
    </Screen>
  );
}
