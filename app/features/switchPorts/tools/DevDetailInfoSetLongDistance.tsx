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
import { asKnownNow, ordersOf, panelOf, portsOf, withChosen } from '#/components/switch/panel';
import { isAway, reportSwitchChange } from '#/components/switch/switchPage';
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
import { listLongReach, readLongReach, saveLongReach, whyNoLongReach } from './longReach';

const stateOf = (ports: ShownPort[], longReach?: number[]) =>
  new Map(ports.map(({ port }) => [port, longReach?.includes(port)]));

type Props = ScreenProps<'DevDetailInfoSetLongDistance'>;

/** Sets which ports work over long cables, at 10 Mbps. */
export default function DevDetailInfoSetLongDistance({ route }: Props) {
  const t = I18n.t;
  const { title, item } = route.params;
  const [isShowPortTips, setShowPortTips] = useState(false);
  const head: HeaderOptions = {
    title: title || t('switch.LongTrans'),
    subtitle: getDeviceName(item),
    right: [
      { label: t('switch.portInfo'), icon: 'shuoming', onPress: () => setShowPortTips(true) },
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
      <ReadingScreen query={query}>{(found) => <PortChoice {...{ route, slots, found, head }} />}</ReadingScreen>
      <PortTips
        isOpen={isShowPortTips}
        title={t('switch.portInfo')}
        tips={[{ picture: 'NormalLongTips' }, { picture: 'LongTips' }]}
        onClosed={() => setShowPortTips(false)}
      />
    </>
  );
}

/** `found`: the ports that have long reach. */
function PortChoice({
  route,
  slots,
  found,
  head,
}: Props & { slots: ShownSlot[]; found: number[]; head: HeaderOptions }) {
  const t = I18n.t;
  const { item, fromNimbo } = route.params;
  const ports = portsOf(slots).filter(isMediumInUse);
  const [chosen, setChosen] = useState(found);
  /** Whether each port has long reach, or undefined if a failed write may have changed it. */
  const [before, setBefore] = useState(() => stateOf(ports, chosen));
  const [lastPort, setLast] = useState<ShownPort>();

  const changed = ports.filter(({ port }) => before.get(port) !== chosen.includes(port));
  const on = changed.filter(({ port }) => chosen.includes(port));
  const off = changed.filter(({ port }) => !chosen.includes(port));

  const choose = (port: ShownPort) => {
    const reason = whyNoLongReach(port);
    if (reason) return toast.showCenterTips(reason, 2000);
    const { isCanSet, notCanMsg } = isCanSetPortTogether([...on, ...off], port);
    if (!isCanSet) return toast.showCenterTips(notCanMsg, 3000);
    const together = isGrouped(port) ? ports.filter((otherPort) => groupOf(otherPort) === groupOf(port)) : [port];
    const numbers = together.map((otherPort) => otherPort.port);
    const others = chosen.filter((one) => !numbers.includes(one));
    setChosen(chosen.includes(port.port) ? others : [...others, ...numbers]);
    setLast(port);
  };

  const write = useWrite(
    async (): Promise<boolean | undefined> => {
      try {
        await saveLongReach(route.params, on, off);
      } catch (error) {
        if (await isAway(route.params, error)) return undefined;
        // Some ports may have been changed.
        void reportSwitchChange('longSet');
        const current = await readLongReach(route.params, changed).catch(() => undefined);
        setBefore(new Map([...before, ...stateOf(changed, current)]));
        throw error;
      }
      const shown = reportSwitchChange('longSet');
      // On site the switch's page comes to the front while it reads the switch again.
      return fromNimbo ? shown : true;
    },
    [],
    (isShown) => {
      if (isShown === undefined) return;
      toast.showCenterTips(t(isShown ? 'switch.superLongSetSus' : 'switch.longTransSusTip'), 2000);
      if (isShown) back(route);
      else setBefore(stateOf(ports, chosen));
    },
    { name: `long reach ${item.serialNumber}` },
  );

  const save = () => {
    const linked = asKnownNow(changed, route.params).filter(({ linkDevArray }) => linkDevArray?.length);
    const uplinks = on.filter(({ uplink }) => uplink);
    const warnings = [
      ...(uplinks.length ? [t('switch.longReachUplink', { ports: ordersOf(uplinks) })] : []),
      ...(linked.length ? [t('switch.hasConnYiTip', { count: linked.length, portstrEn: ordersOf(linked) })] : []),
    ];
    askToConfirm(warnings.join('\n'), () => write.run());
  };

  useHeader({ ...head, onBack: useWayBack(route, changed.length > 0 && !write.isBusy) });
  return (
    <Screen
      isLocked={write.isBusy}
      foot={
        on.length || off.length ? (
          <Button type="primary" loading={write.isBusy} onPress={save}>
            {t('common.save')}
          </Button>
        ) : undefined
      }
    >
      <FunctionIntroBlock extendText={{ title: t('switch.LongTrans'), valueArr: [t('switch.longTranTip')] }} />
      {slots.length ? (
        <SwitchPortPicker
          slots={withChosen(
            slots,
            ports.filter(({ port }) => chosen.includes(port)),
          )}
          titleText={t('switch.portSelectOpen')}
          selAlias={choose}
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
