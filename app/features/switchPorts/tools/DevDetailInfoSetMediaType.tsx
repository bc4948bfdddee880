import { useState } from 'react';
import { Keyboard } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { useWayBack } from '#/components/screen/useWayBack';
import { FunctionIntroBlock } from '#/components/switch/FunctionIntroBlock';
import { SwitchPortPicker } from '#/components/switch/PortPickers';
import { latestOf, linkedOf, markChosen, ordersOf, panelOf } from '#/components/switch/panel';
import { reportSwitchChange, tellIfUnreachable } from '#/components/switch/switchPage';
import { AlreadyTold } from '#/core/changes/AlreadyTold';
import { leftoverOf, useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { ShownPort } from '#/model/switch/panelRows';
import { convertPorts, type Extras, isCopper, readMtu, whyNotConverted } from './mediaType';
import type { SwitchInUse } from './switchContext';

/** Bytes of the largest frame that a port may be set to take. */
const MTU = { least: 64, most: 9216 };

const isMtu = (text: string) => /^\d+$/.test(text) && Number(text) >= MTU.least && Number(text) <= MTU.most;

type MtuProps = {
  device: SwitchInUse;
  port: ShownPort;
  typedMtu?: string;
  error?: string;
  onType: (text: string) => void;
};

/**
 * A field for the size of the largest frame that the port takes (MTU). It shows the present one until the user types.
 * Through the cloud it can't be changed.
 */
function MtuField({ device, port, typedMtu, error, onType }: MtuProps) {
  const { data } = useRead(['portMtu', device.item.serialNumber, `${device.fromNimbo}`, port.port], () =>
    readMtu(device, port),
  );
  return (
    <Field label={I18n.t('switch.vlanRange', { vlanNameEn: 'MTU' })} error={error}>
      <Input
        value={typedMtu ?? `${data?.mtu ?? ''}`}
        onChangeText={onType}
        keyboardType="number-pad"
        maxLength={4}
        editable={!device.fromNimbo}
      />
    </Field>
  );
}

/**
 * Lets the user choose ports that have two sockets, on a picture of the switch, and switch them from copper to fibre or
 * back. He can also change their energy saving (EEE), and on site the size of their largest frame (MTU).
 */
export default function DevDetailInfoSetMediaType({ route }: ScreenProps<'DevDetailInfoSetMediaType'>) {
  const t = I18n.t;
  const { title, item, fromNimbo } = route.params;
  const [slots, setSlots] = useState(() => panelOf(route.params));
  const [chosenPorts, setChosenPorts] = useState<ShownPort[]>([]);
  const [lastPort, setLastPort] = useState<ShownPort>();
  /** Energy saving of the chosen ports: "same" leaves it as it is. */
  const [eee, setEee] = useState<'same' | 'on' | 'off'>('same');
  const [typedMtu, setTypedMtu] = useState<string>();
  const [firstPort] = chosenPorts;
  const mtuFault = typedMtu && !isMtu(typedMtu) ? t('switch.mtuRange', MTU) : undefined;

  /** Chooses the pressed port, or takes the choice back. Says why if it can't be converted with the others. */
  const press = (port: ShownPort) => {
    const otherPorts = chosenPorts.filter((otherPort) => otherPort.alias !== port.alias);
    const wasChosen = otherPorts.length < chosenPorts.length;
    const reason = wasChosen ? '' : whyNotConverted(port, chosenPorts);
    if (reason) return toast.showCenterTips(reason, 2000);
    setChosenPorts(wasChosen ? otherPorts : [...chosenPorts, port]);
    setLastPort(port);
  };

  /** Reads the ports again after a failure, and no longer chooses those that use the other medium by now. */
  const renewPanel = async () => {
    if (!(await reportSwitchChange('mediaTypeSet'))) return;
    setSlots(panelOf(route.params));
    const hasSameMedium = (port: ShownPort) =>
      latestOf([port], route.params).every(({ media_type_real }) => media_type_real === port.media_type_real);
    setChosenPorts((ports) => ports.filter(hasSameMedium));
  };

  /**
   * Converts the chosen ports from copper to fibre or back, and closes the screen. Also sets their energy saving and
   * frame size if the user has changed them. After a failure, shows which ports were converted.
   */
  const write = useWrite(
    async () => {
      const extras: Extras = {
        ...(eee !== 'same' && { eee: eee === 'on' ? 1 : 0 }),
        ...(typedMtu && !fromNimbo && { mtu: Number(typedMtu) }),
      };
      try {
        await convertPorts(route.params, chosenPorts, extras);
      } catch (error) {
        if (await tellIfUnreachable(route.params, error, { isSaving: true })) throw new AlreadyTold(error);
        void renewPanel();
        throw error;
      }
      const isShown = reportSwitchChange('mediaTypeSet');
      // On site (not `fromNimbo`) the switch's page comes to the front while it reads the switch again.
      return fromNimbo ? isShown : true;
    },
    ['portMtu', item.serialNumber],
    (isShown) => {
      toast.showCenterTips(t(isShown ? 'switch.gtConfigDone' : 'switch.gtConfigSusTip'), 2000);
      back(route);
    },
    { name: `media ${item.serialNumber}` },
  );
  // After a failed save, some ports may be converted already.
  const hasChanges = !!firstPort && (eee !== 'same' || !!typedMtu || !!leftoverOf(route.key));
  useHeader({
    title: title || t('switch.gtConfig'),
    subtitle: getDeviceName(item),
    onBack: useWayBack(route, hasChanges && !write.isBusy),
  });

  /** Converts the chosen ports. Asks first if devices are connected to them. */
  const convert = () => {
    Keyboard.dismiss();
    if (mtuFault) return;
    const linkedPorts = linkedOf(chosenPorts, route.params);
    if (!linkedPorts.length) return write.run();
    const ports = ordersOf(linkedPorts);
    askToConfirm(t('switch.portAttentionTip1', { count: linkedPorts.length, LinkTlDevPortStrEn: ports }), write.run);
  };

  return (
    <Screen
      isLocked={write.isBusy}
      foot={
        firstPort ? (
          <Button type="primary" loading={write.isBusy} disabled={!!mtuFault} onPress={convert}>
            {t(isCopper(firstPort) ? 'switch.tranToT' : 'switch.tranToG')}
          </Button>
        ) : undefined
      }
    >
      <FunctionIntroBlock extendText={{ title: t('switch.gtConfig'), valueArr: [t('switch.gtConfigTip')] }} />
      <SwitchPortPicker
        slots={markChosen(slots, chosenPorts)}
        titleText={t('switch.portSele')}
        selAlias={press}
        selNewPort={lastPort}
        fromNimbo={fromNimbo}
      />
      {firstPort ? (
        <Card title={t('switch.selectedPortIs', { portLenEn: ordersOf(chosenPorts) })}>
          <Field label={t('switch.EEESW')}>
            <Segments
              value={eee}
              onChange={setEee}
              options={[
                { value: 'same', label: t('switch.leaveIt') },
                { value: 'on', label: t('switch.turnOn') },
                { value: 'off', label: t('common.off') },
              ]}
            />
          </Field>
          <MtuField device={route.params} port={firstPort} typedMtu={typedMtu} error={mtuFault} onType={setTypedMtu} />
        </Card>
      ) : null}
      <LoadingModal visible={write.isBusy} txt={t('switch.gtConfiguring')} isTimeOutCloseModal timeOut={60} />
    </Screen>
  );
}
