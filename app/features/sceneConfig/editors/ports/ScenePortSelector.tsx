import { useCallback, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { space, type } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { FREE_PORT, type ScenePort } from '#/model/scene/config/SceneSwitch';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { placeOfName } from '#/model/switch/portPlace';
import { isLayer3Port } from '#/model/switch/portState';
import { LanPorts } from './LanPorts';
import { PortCard } from './PortCard';
import {
  choiceOf,
  countLanPorts,
  isLanPortTaken,
  type NamedBusiness,
  type PortChoice,
  type PressResult,
  pressLanPort,
  pressSwitchPort,
  type SwitchRecord,
} from './portChoice';
import { SwitchCard } from './SwitchCard';

type Props = {
  /** The present ports. The owner keeps them, and passes in what `getFinalState` reports. */
  initState: PortChoice;
  network: NetworkRecord;
  /** 1 for each LAN port with a managed device. */
  vuLinkTlDevPorts?: number[];
  /** The items that are switched on. */
  allItemList?: NamedBusiness[];
  scene?: string;
  /** Used in an item's editor, where the ports can't be skipped. */
  isCustomizeNet?: boolean;
  /** False if the owner has its own title and button. */
  isShowSave?: boolean;
  getFinalState?: (choice: PortChoice) => void;
  onSelected?: (choice: PortChoice) => void;
  onSkip?: () => void;
  onClickPort?: () => void;
  /** Offers to copy a switch's chosen ports to others. */
  onCopyPorts?: (from: SwitchRecord) => void;
};

/** With more switches, each one's ports show only when the user opens it. */
const MAX_OPEN_SWITCHES = 4;

/** Tells the user if he has taken a port from another item, or lost an unmanaged device with its port. */
const explain = ({ takenFrom, dropped: [droppedDevice] }: PressResult) => {
  const gotIt = [{ text: I18n.t('common.gotit') }];
  if (takenFrom) {
    const { workName, vlan } = takenFrom.item ?? {};
    const message = workName
      ? I18n.t('renderPortSelector.portHaveOtherNet', { otherWork: `${workName} (VLAN ${vlan})` })
      : I18n.t('renderPortSelector.portHaveBusiness');
    tell('common.notice', message, gotIt);
  }
  if (droppedDevice) {
    const { parentPort, name = '' } = droppedDevice;
    tell(
      'common.notice',
      I18n.t('renderPortSelector.linkFoolDevTip', { parentPort: placeOfName(parentPort), name }),
      gotIt,
    );
  }
};

/**
 * Lets the user choose switch ports for a wired network or for television. The gateway's LAN ports are shown only if
 * there are no switches, or if some of these ports are chosen already. Each press passes the new choice to
 * `getFinalState`.
 */
export function ScenePortSelector({
  initState,
  network,
  vuLinkTlDevPorts = [],
  allItemList = [],
  scene = 'office',
  isCustomizeNet = false,
  isShowSave = true,
  getFinalState,
  onSelected,
  onSkip,
  onClickPort,
  onCopyPorts,
}: Props) {
  const t = I18n.t;
  const choice = choiceOf(initState);
  const { itemKeyId, loqDevList, vuPortSelected, lanPortIdList, hasSelectOnePort } = choice;
  const gateway = network.gwLayerDevices?.[0];

  const apply = (result: PressResult) => {
    getFinalState?.(result.choice);
    explain(result);
  };
  const onLanPort = (position: number) => {
    onClickPort?.();
    const result = pressLanPort(choice, position, gateway?.serialNumber);
    if (result) apply(result);
    else toast.show(t('renderPortSelector.atLeastPort'));
  };
  const onSwitchPort = ({ serialNumber }: SwitchRecord, port: ScenePort) => {
    onClickPort?.();
    if (isLayer3Port(port)) toast.showCenterTips(t('switch.switchPortEnableMsg'));
    else apply(pressSwitchPort(choice, serialNumber, port, allItemList));
  };
  // This function never changes, so that a press redraws only its own switch.
  const latestOnSwitchPort = useRef(onSwitchPort);
  latestOnSwitchPort.current = onSwitchPort;
  const pressPort = useCallback<typeof onSwitchPort>((device, port) => latestOnSwitchPort.current(device, port), []);
  /** Asks the user whether he really wants no cables in this network, and says what follows from that. */
  const askToSkip = () => {
    const consequence = { office: 'officeNetWiredTerminal', hotel: 'hotelNetWiredTerminal' }[scene];
    ask({
      title: t('common.notice'),
      message: t('renderPortSelector.tipText', {
        alertTextEn: consequence ? t(`renderPortSelector.${consequence}`) : '',
      }),
      buttons: [{ text: t('renderPortSelector.consider') }, { text: t('common.confirm'), onPress: onSkip }],
    });
  };

  // `vuPortSelected` has a mark for each LAN port of the gateway, which tells what uses the port.
  const lanPorts = lanPortIdList.map((id, position) => {
    const mark = vuPortSelected[position] ?? FREE_PORT;
    const isTaken = isLanPortTaken(mark, itemKeyId);
    return { id, isTaken, isChosen: mark > 0 && !isTaken, isManaged: !!vuLinkTlDevPorts[position] };
  });
  const hasManagedDevices = vuLinkTlDevPorts.includes(1);
  // The user may choose a port that he has just taken back.
  const hadLanPorts = useRef(false);
  hadLanPorts.current ||= countLanPorts(choice) > 0;
  const showsLanPorts = !loqDevList.length || hadLanPorts.current;
  return (
    <View style={styles.selector}>
      {isShowSave ? (
        <View style={styles.head}>
          <Text style={styles.title}>
            {t(loqDevList.length ? 'renderPortSelector.smartSwPort' : 'renderPortSelector.vuPort')}
          </Text>
          {isCustomizeNet || hasSelectOnePort ? null : (
            <Button type="text" size="middle" onPress={askToSkip}>
              {t('renderPortSelector.disconnect')}
            </Button>
          )}
        </View>
      ) : null}
      {loqDevList.filter(isOnlineNow).map((device) => (
        <SwitchCard
          key={device.serialNumber}
          device={device}
          itemKeyId={itemKeyId}
          startsOpen={loqDevList.length <= MAX_OPEN_SWITCHES}
          onPress={pressPort}
          onCopyPorts={onCopyPorts}
        />
      ))}
      {showsLanPorts && lanPorts.length && gateway ? (
        <PortCard
          device={gateway}
          count={countLanPorts(choice)}
          lines={hasManagedDevices ? ['taken', 'managed'] : ['taken']}
        >
          <LanPorts ports={lanPorts} onPress={onLanPort} />
        </PortCard>
      ) : null}
      {isCustomizeNet && isShowSave ? (
        <Button type="primary" disabled={!hasSelectOnePort} onPress={() => onSelected?.(choice)}>
          {t('renderPortSelector.selectComplete')}
        </Button>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  selector: { gap: space.m },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  title: { ...type.text, flex: 1 },
});
