/*
 * Keeps the draft of an aggregate port in local state until the user saves it. Presses on the
 * picture pass `refusalToJoin` before a port enters `chosenPorts`, and the typed number is checked
 * on each render. `confirm` is the gate before the write: it stops on a missing choice or a bad
 * number, asks if devices are connected, and then runs `save`. That adds the group inside
 * `changeGroups`, reports the outcome in a toast and goes back.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { getImage } from '#/components/picture/getImage';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { FunctionIntroBlock } from '#/components/switch/FunctionIntroBlock';
import { SwitchPortPicker } from '#/components/switch/PortPickers';
import { linkedOf, markChosen, ordersOf, panelOf } from '#/components/switch/panel';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { changeGroups } from './changeSwitch';
import { addGroup, switchGroupsKey } from './groups';
import { refusalToJoin } from './joinRules';
import { trackSwitch } from './trackSwitch';

/**
 * Returns what is wrong with the number that the user typed for a new aggregate port, or ''. `total`: how many of them
 * the switch can have, or 0 if that isn't known.
 */
const faultOfNumber = (typedNumber: string, total: number) => {
  // Tested first, because the pattern below would also reject an empty text, but with the message
  // about the allowed range.
  if (!typedNumber) return I18n.t('switch.portAggrNoFirst');
  // The pattern refuses 0, leading zeros, signs and decimals. With a total of 8, "8" passes, while
  // "9" and "08" don't. A total of 0 skips the upper limit.
  const isAllowed = /^[1-9]\d*$/.test(typedNumber) && (!total || Number(typedNumber) <= total);
  return isAllowed ? '' : I18n.t('switch.rightAggrNo', { total });
};

/**
 * Lets the user choose ports on a picture of the switch, and join them into one aggregate port, which is as fast as all
 * of them together. He gives it a number. If devices are connected to the ports, he has to confirm it.
 */
export default function DevDetailInfoSetAggregation({ route }: ScreenProps<'DevDetailInfoSetAggregation'>) {
  const t = I18n.t;
  const { item, aggregatePortAbility } = route.params;
  const slots = panelOf(route.params);
  const [chosenPorts, setChosenPorts] = useState<ShownPort[]>([]);
  const [lastPort, setLastPort] = useState<ShownPort>();
  const [number, setNumber] = useState('');
  const [showsFault, setShowsFault] = useState(false);
  // `||` also replaces a total of 0, by the length of the stored list. If that is empty too, the
  // total stays 0 and no upper limit applies.
  const total = aggregatePortAbility?.total || store.getState().switch.aggregateList.length;

  const press = (port: ShownPort) => {
    // Compares port numbers, not objects, so a port is recognised even if the picture hands over a
    // new object for it. Pressing 5 with 3 and 5 chosen leaves one of two, so 5 was chosen and is
    // now taken out.
    const otherPorts = chosenPorts.filter((otherPort) => otherPort.port !== port.port);
    const wasChosen = otherPorts.length < chosenPorts.length;
    if (!wasChosen) {
      // Asked just when a port is added, so that a chosen port can be taken out whatever the rules
      // say. A refusal returns before either state changes.
      const refusal = refusalToJoin(port, chosenPorts, aggregatePortAbility?.memberNum);
      if (refusal) return toast.showCenterTips(refusal);
    }
    // A new port goes to the end, so the list keeps the order in which the ports were pressed.
    setChosenPorts(wasChosen ? otherPorts : [...otherPorts, port]);
    setLastPort(port);
  };

  // Known from the first render, when the number is still empty, but kept from the user until
  // `showsFault` is set by the first press on Save.
  const fault = faultOfNumber(number, total);
  /**
   * Joins the chosen ports into one aggregate port, waits until the switch's page shows it (`isShown`), and closes the
   * screen.
   */
  const save = useWrite(
    async () => {
      // Sent before the write starts, so it also counts attempts that fail. The second event below
      // is reached only once `addGroup` has resolved.
      trackSwitch(route.params, undefined, eventRecords.evSetFepValnAll);
      return changeGroups(route.params, 'aggregationSet', async () => {
        await addGroup(route.params, Number(number), chosenPorts);
        trackSwitch(route.params, t('switch.aggrPortSus'));
      });
    },
    switchGroupsKey(item),
    (isShown) => {
      toast.showCenterTips(t(isShown ? 'switch.aggrPortSus' : 'switch.aggrPortSusTip'));
      back(route);
    },
  );
  useHeader({
    title: t('switch.aggrPort'),
    subtitle: getDeviceName(item),
    onBack: useWayBack(route, chosenPorts.length > 1 && !save.isBusy),
    right: {
      label: t('switch.aggrPorts'),
      onPress: () => {
        trackSwitch(route.params, t('switch.aggrID'));
        navigate('DevDetailInfoSetAggregationList', route.params);
      },
    },
  });
  const confirm = () => {
    // Set before the checks, because the field shows its error only with this flag, and a bad
    // number ends `confirm` without a toast.
    setShowsFault(true);
    // In this state the number field isn't on the screen, so an error there couldn't be seen; a
    // toast tells the user to choose ports first.
    if (!number && chosenPorts.length < 2) return toast.showCenterTips(t('switch.portNOFirst'));
    if (fault) return;
    const linkedPorts = linkedOf(chosenPorts, route.params);
    // With no linked ports there is nothing to warn about, so the save starts at once. Otherwise
    // `save.run` is handed to the question as its callback.
    if (!linkedPorts.length) return save.run();
    askToConfirm(t('switch.aggrAttention', { count: linkedPorts.length, ports: ordersOf(linkedPorts) }), save.run);
  };

  // The number field appears from the second port on, and stays while a number is typed, so taking
  // ports out doesn't hide the entry. During a save the picture gets no press handler and the
  // input is locked, which keeps the draft equal to what is being written.
  return (
    <Screen
      foot={
        chosenPorts.length ? (
          <Button type="primary" loading={save.isBusy} onPress={confirm}>
            {t('common.save')}
          </Button>
        ) : undefined
      }
    >
      <Card>
        <FunctionIntroBlock
          extendText={{ valueArr: [t('switch.portAggrTip1'), t('switch.portAggrTip2'), t('switch.portAggrTip3')] }}
          sourceImg={getImage(t('imgPath.Switch_DevDetailInfoSetAggregation_aggretion'))}
        />
      </Card>
      <SwitchPortPicker
        slots={markChosen(slots, chosenPorts)}
        selAlias={save.isBusy ? undefined : press}
        selNewPort={lastPort}
        titleText={t('switch.portSele')}
        tags={t('switch.portShowAggr')}
        fromNimbo={route.params.fromNimbo}
      />
      {chosenPorts.length > 1 || number ? (
        <Card>
          <Field
            label={t('switch.AggrNoIs', { aggregationLenEn: total || 8 })}
            help={t('switch.selectedPortIsMulti', { portLenEn: chosenPorts.length, ports: ordersOf(chosenPorts) })}
            error={showsFault && fault ? fault : undefined}
          >
            <Input
              value={number}
              onChangeText={setNumber}
              placeholder={t('switch.inputAggrNo')}
              keyboardType="number-pad"
              maxLength={3}
              editable={!save.isBusy}
            />
          </Field>
        </Card>
      ) : null}
    </Screen>
  );
}
