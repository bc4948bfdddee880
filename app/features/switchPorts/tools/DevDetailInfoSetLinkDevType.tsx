import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { FunctionIntroBlock } from '#/components/switch/FunctionIntroBlock';
import { SwitchPortPicker } from '#/components/switch/PortPickers';
import { markChosen, ordersOf, panelOf } from '#/components/switch/panel';
import { radius, space, type } from '#/components/theme';
import { leftoverOf, useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useClientKinds } from '#/model/clients/useClientKinds';
import { markPorts } from '#/model/switch/markPorts';
import type { ShownPort } from '#/model/switch/panelRows';
import { deviceLinkType } from '#/model/switch/portLinkType';
import { isSetMediaType } from '#/model/switch/portRules';
import type { LinkKind } from '#/services/switch/cloud/ports';
import { contextOf } from './switchContext';

/** The cloud keeps the marks under the ports' short names, which on site are in `portName`. */
const cloudNameOf = ({ alias, portName }: ShownPort, fromNimbo: boolean) => (fromNimbo ? alias : portName || alias);

/** Returns whether a kind of device is known for the port. "weizhi" means that it isn't. */
const isMarked = ({ deviceType }: ShownPort) => !!deviceType && deviceType !== 'weizhi';

type KindProps = { kinds: LinkKind[]; chosenKind: string; onChoose: (kind: string) => void };

/**
 * Lists the kinds of devices, for the user to choose one. A second press on the chosen one takes the choice back
 * (`onChoose` gets '').
 */
const Kinds = ({ kinds, chosenKind, onChoose }: KindProps) => (
  <View style={styles.kinds}>
    {kinds.map(({ deviceType, remark }) => {
      const isChosen = deviceType === chosenKind;
      return (
        <Press
          key={deviceType}
          role="checkbox"
          aria-checked={isChosen}
          onPress={() => onChoose(isChosen ? '' : deviceType)}
          style={[styles.kind, isChosen && styles.chosen]}
        >
          <Iconfont
            name={deviceLinkType(deviceType).deviceIconName}
            size={28}
            color={isChosen ? Colors.primary5 : Colors.text2}
          />
          <Text numberOfLines={2} style={[styles.name, isChosen && styles.chosenName]}>
            {remark || I18n.t('switch.unknowDev')}
          </Text>
        </Press>
      );
    })}
  </View>
);

/**
 * Lets the user choose ports on a picture of the switch, and mark them with the kind of device that is connected, or
 * remove their marks. The cloud keeps the marks. `fromNimbo`: the switch is reached through the cloud, not on site.
 */
export default function DevDetailInfoSetLinkDevType({ route }: ScreenProps<'DevDetailInfoSetLinkDevType'>) {
  const t = I18n.t;
  const { title, network, item, fromNimbo, isLoq, getPortLinkType } = route.params;
  const [slots] = useState(() => panelOf(route.params));
  const [chosenPorts, setChosenPorts] = useState<ShownPort[]>([]);
  const [lastPort, setLastPort] = useState<ShownPort>();
  const [kind, setKind] = useState('');
  const kinds = useClientKinds(network);

  /** Chooses the pressed port, or takes the choice back. Says why if the port can't be set. */
  const press = (port: ShownPort) => {
    const { success, msg } = isSetMediaType(port, t('switch.switchPortEnableLinkTypeTips'));
    if (!success) return toast.showCenterTips(msg, 2000);
    const otherPorts = chosenPorts.filter(({ alias }) => alias !== port.alias);
    const wasChosen = otherPorts.length < chosenPorts.length;
    setChosenPorts(wasChosen ? otherPorts : [...otherPorts, port]);
    setLastPort(port);
  };

  /**
   * Marks the chosen ports with the kind of device that is connected to them, and closes the screen. An empty
   * `deviceType` removes their marks.
   */
  const write = useWrite(
    async (deviceType: string) => {
      const context = contextOf(route.params);
      // Smart switches (`isLoq`) and managed ones have different events.
      if (isLoq) trackEvent(eventRecords.evSetLoq, { motion: t('switch.remoteDown') }, context);
      else trackEvent(eventRecords.evSetFepLinkType, {}, context);
      const aliases = chosenPorts.map((port) => cloudNameOf(port, fromNimbo));
      await markPorts(route.params, aliases, deviceType);
      getPortLinkType?.();
    },
    [],
    () => {
      toast.showCenterTips(t('switch.labelTermDone'), 2000);
      back(route);
    },
  );
  // After a failed save, some ports may be marked already.
  const hasChanges = (!!kind && chosenPorts.length > 0) || !!leftoverOf(route.key);
  useHeader({
    title: title || t('switch.labelTermDev'),
    subtitle: getDeviceName(item),
    onBack: useWayBack(route, hasChanges && !write.isBusy),
  });

  const foot = kind ? (
    <Button type="primary" loading={write.isBusy} onPress={() => write.run(kind)}>
      {t('common.save')}
    </Button>
  ) : (
    [
      <Button key="cancel" disabled={write.isBusy} onPress={() => setChosenPorts([])}>
        {t('switch.cancelSele')}
      </Button>,
      ...(chosenPorts.some(isMarked)
        ? [
            <Button key="remove" type="danger" loading={write.isBusy} onPress={() => write.run('')}>
              {t('switch.remove')}
            </Button>,
          ]
        : []),
    ]
  );
  return (
    <Screen isLocked={write.isBusy} foot={chosenPorts.length && kinds.data ? foot : undefined}>
      <FunctionIntroBlock
        extendText={{
          title: t('switch.labelTermDev'),
          valueArr: [t(fromNimbo ? 'switch.factChoose' : 'switch.factChooseOnSite')],
        }}
      />
      <Reading query={kinds} failure={t('utils.getAllTagDevTypeFail')}>
        {({ data }) => (
          <>
            <SwitchPortPicker
              slots={markChosen(slots, chosenPorts)}
              titleText={t('switch.portSele')}
              selAlias={press}
              selNewPort={chosenPorts.length ? lastPort : undefined}
              fromNimbo
            />
            {chosenPorts.length ? (
              <Card title={t('switch.downTheTo', { count: chosenPorts.length, ports: ordersOf(chosenPorts) })}>
                <Kinds kinds={data ?? []} chosenKind={kind} onChoose={setKind} />
              </Card>
            ) : null}
          </>
        )}
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({
  kinds: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.s },
  kind: {
    width: '25%',
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: 2,
    paddingVertical: space.s,
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: radius.tile,
  },
  chosen: { borderColor: Colors.primary5, backgroundColor: Colors.primary1 },
  name: { ...type.note, textAlign: 'center' },
  chosenName: { color: Colors.primary5, fontWeight: '600' },
});
