import { useState } from 'react';
import type { HeaderOptions } from '#/components/header/HeaderBar';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { getImage } from '#/components/picture/getImage';
import { Empty } from '#/components/screen/Empty';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { FunctionIntroBlock } from '#/components/switch/FunctionIntroBlock';
import { type ShownSlot, SwitchPortPicker } from '#/components/switch/PortPickers';
import { PortTips } from '#/components/switch/PortTips';
import { latestOf, linkedOf, markChosen, ordersOf, panelOf, portsOf } from '#/components/switch/panel';
import { reportSwitchChange, tellIfUnreachable } from '#/components/switch/switchPage';
import { AlreadyTold } from '#/core/changes/AlreadyTold';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { ShownPort } from '#/model/switch/panelRows';
import { groupOf, isGrouped } from '#/model/switch/portGroup';
import { isCanSetPortTogether } from '#/model/switch/portRules';
import { isMediumInUse } from '#/model/switch/portState';
import { listLongReach, saveLongReach, whyNoLongReach } from './longReach';

/**
 * Returns for each port whether it has long reach. `longReachPorts`: those that have it; undefined if that isn't known.
 */
const statesOf = (ports: ShownPort[], longReachPorts?: number[]) =>
  new Map(ports.map(({ port }) => [port, longReachPorts?.includes(port)]));

type Props = ScreenProps<'DevDetailInfoSetLongDistance'>;

/**
 * Lets the user choose which ports of a switch have long reach: they then work over longer cables, but only at 10 Mbps.
 * The form opens once it is read which ports have it now.
 */
export default function DevDetailInfoSetLongDistance({ route }: Props) {
  const t = I18n.t;
  const { title, item } = route.params;
  const [isExplaining, setExplaining] = useState(false);
  const head: HeaderOptions = {
    title: title || t('switch.LongTrans'),
    subtitle: getDeviceName(item),
    right: [
      { label: t('switch.portInfo'), icon: 'shuoming', onPress: () => setExplaining(true) },
      {
        label: t('switch.vlanID'),
        onPress: () => navigate('DevDetailInfoSetVlanList', { ...route.params, title: t('switch.vlanID') }),
      },
    ],
  };
  useHeader(head);
  const [slots] = useState(() => panelOf(route.params));
  const query = useRead(['longReach', item.serialNumber, route.key], () =>
    listLongReach(route.params, portsOf(slots).filter(isMediumInUse)),
  );
  return (
    <>
      <ReadingScreen query={query}>
        {(longReachPorts) => <PortChoice {...{ route, slots, longReachPorts, head }} />}
      </ReadingScreen>
      <PortTips
        isOpen={isExplaining}
        title={t('switch.portInfo')}
        tips={[{ picture: 'NormalLongTips' }, { picture: 'LongTips' }]}
        onClosed={() => setExplaining(false)}
      />
    </>
  );
}

/**
 * Lets the user choose on a picture of the switch which ports work over long cables, and saves that. `longReachPorts`:
 * the numbers of those that do so when the form opens.
 */
function PortChoice({
  route,
  slots,
  longReachPorts,
  head,
}: Props & { slots: ShownSlot[]; longReachPorts: number[]; head: HeaderOptions }) {
  const t = I18n.t;
  const { item, fromNimbo } = route.params;
  const ports = portsOf(slots).filter(isMediumInUse);
  const [chosenNumbers, setChosenNumbers] = useState(longReachPorts);
  /** Whether each port has long reach, or undefined if a failed write may have changed it. */
  const [before, setBefore] = useState(() => statesOf(ports, chosenNumbers));
  const [lastPort, setLastPort] = useState<ShownPort>();

  const changedPorts = ports.filter(({ port }) => before.get(port) !== chosenNumbers.includes(port));
  const portsToTurnOn = changedPorts.filter(({ port }) => chosenNumbers.includes(port));
  const portsToTurnOff = changedPorts.filter(({ port }) => !chosenNumbers.includes(port));

  /** Gives the pressed port long reach, or takes it away, until it is saved. Says why if that isn't possible. */
  const press = (port: ShownPort) => {
    const reason = whyNoLongReach(port);
    if (reason) return toast.showCenterTips(reason, 2000);
    const { isCanSet, notCanMsg } = isCanSetPortTogether([...portsToTurnOn, ...portsToTurnOff], port);
    if (!isCanSet) return toast.showCenterTips(notCanMsg, 3000);
    // The ports of a group are chosen together.
    const pressedPorts = isGrouped(port) ? ports.filter((otherPort) => groupOf(otherPort) === groupOf(port)) : [port];
    const pressedNumbers = pressedPorts.map((pressedPort) => pressedPort.port);
    const otherNumbers = chosenNumbers.filter((number) => !pressedNumbers.includes(number));
    setChosenNumbers(chosenNumbers.includes(port.port) ? otherNumbers : [...otherNumbers, ...pressedNumbers]);
    setLastPort(port);
  };

  /**
   * Turns long reach, which allows long cables, on and off at the changed ports. Closes the screen if the switch's page
   * has read the change (`isShown`), else says that it couldn't be read yet.
   */
  const write = useWrite(
    async (): Promise<boolean> => {
      try {
        await saveLongReach(route.params, portsToTurnOn, portsToTurnOff);
      } catch (error) {
        // Some ports may have been changed.
        setBefore(new Map([...before, ...statesOf(changedPorts)]));
        if (await tellIfUnreachable(route.params, error, { isSaving: true })) throw new AlreadyTold(error);
        void reportSwitchChange('longSet');
        throw error;
      }
      const isShown = reportSwitchChange('longSet');
      // On site (not `fromNimbo`) the switch's page comes to the front while it reads the switch again.
      return fromNimbo ? isShown : true;
    },
    [],
    (isShown) => {
      toast.showCenterTips(t(isShown ? 'switch.superLongSetSus' : 'switch.longTransSusTip'), 2000);
      if (isShown) back(route);
      else setBefore(statesOf(ports, chosenNumbers));
    },
    { name: `long reach ${item.serialNumber}` },
  );

  /** Saves the choice. Asks first if the uplink or ports with connected devices are changed. */
  const save = () => {
    const warnings: string[] = [];
    const uplinks = latestOf(portsToTurnOn, route.params).filter(({ uplink }) => uplink);
    if (uplinks.length) warnings.push(t('switch.longReachUplink', { ports: ordersOf(uplinks) }));
    const linkedPorts = linkedOf(changedPorts, route.params);
    if (linkedPorts.length)
      warnings.push(t('switch.hasConnYiTip', { count: linkedPorts.length, portstrEn: ordersOf(linkedPorts) }));
    askToConfirm(warnings.join('\n'), () => write.run());
  };

  useHeader({ ...head, onBack: useWayBack(route, changedPorts.length > 0 && !write.isBusy) });
  return (
    <Screen
      isLocked={write.isBusy}
      foot={
        changedPorts.length ? (
          <Button type="primary" loading={write.isBusy} onPress={save}>
            {t('common.save')}
          </Button>
        ) : undefined
      }
    >
      <FunctionIntroBlock extendText={{ title: t('switch.LongTrans'), valueArr: [t('switch.longTranTip')] }} />
      {slots.length ? (
        <SwitchPortPicker
          slots={markChosen(
            slots,
            ports.filter(({ port }) => chosenNumbers.includes(port)),
          )}
          titleText={t('switch.portSelectOpen')}
          selAlias={press}
          selNewPort={lastPort}
          fromNimbo={fromNimbo}
          sourceImg={getImage(t('imgPath.Switch_DevDetailInfoSetLongDistance_cjcsTips'))}
        />
      ) : (
        <Empty title={t('switch.noPanel')} text={t('switch.noPanelTip')} />
      )}
      <LoadingModal visible={write.isBusy} txt={t('switch.soperLongTraning')} isTimeOutCloseModal timeOut={60} />
    </Screen>
  );
}
