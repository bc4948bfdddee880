import { useDeferredValue, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type, unusable } from '#/components/theme';
import { TopologyPage } from '#/components/web/TopologyPage';
import { CompareTwoObj } from '#/core/helpers/data';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { placeOfName } from '#/model/switch/portPlace';
import { callInTenant } from '#/services/cloud/tenants';
import { getVirtualDevList } from '#/services/cloud/topology';
import {
  type Choice,
  choiceOnMap,
  correctChoice,
  countChosen,
  isSupported,
  keepOffline,
  type Loss,
  type UnmanagedSwitch,
} from './devices/choice';
import { DeviceList } from './devices/DeviceList';

const words = (key: string, params?: object) => I18n.t(`pageSelectDev.${key}`, params);

/** Tells the user which part of his choice was lost, or has a consequence. */
const explainLoss = (loss: Loss) => {
  const gotIt = [{ text: I18n.t('common.gotit') }];
  if (loss.kind === 'withDevice') return tell('common.notice', words('moveDevTip'), gotIt);
  const { parentSn = '', parentPort = '' } = loss.node;
  tell('common.notice', words('moveVirDevTip', { parentSn, parentPort: placeOfName(parentPort) }), gotIt);
};

type SelectDevParams = ScreenProps<'PageSelectDev'>['route']['params'];

/** Reads the network's unmanaged switches. If the cloud refuses, returns those that the page was opened with. */
const useUnmanagedSwitches = ({ network, canSelectVirualDev = false, virtualDevList = [] }: SelectDevParams) =>
  useRead(['unmanaged switches', `${network.nimboGroupId}`, `${canSelectVirualDev}`], async () => {
    if (!canSelectVirualDev) return { list: [] };
    const reply = await callInTenant(network, () => getVirtualDevList(network.nimboGroupId));
    if (!reply.success) return virtualDevList.length ? { list: virtualDevList as UnmanagedSwitch[] } : reply;
    // The cloud lists all switches.
    return { list: (reply.nodeList ?? []).filter(({ swType }) => swType === 'FOOL') as UnmanagedSwitch[] };
  });

/**
 * Lets the user choose the gateways or switches that a wired network or television uses, on the cloud's map or in a
 * list. "Confirm" hands them to the page that has opened this one. Users who may only look see the list.
 */
export default function PageSelectDev({ route }: ScreenProps<'PageSelectDev'>) {
  const { network, workName = '', devSelected = [], loqDevList = [], gwDevList = [], getSelectDev } = route.params;
  const { canSelectVirualDev = false, virtualDevList = [], virtualDevSelected = [], isReadOnly } = route.params;
  const candidates = loqDevList.length ? loqDevList : gwDevList;
  /**
   * The product types that can be chosen: those of switches or of gateways, and perhaps "FOOL" for unmanaged switches.
   */
  const types = loqDevList.length ? ['LOQ', 'FEP', 'SWITCH'] : ['VUX', 'ZOQ'];
  if (canSelectVirualDev) types.push('FOOL');

  const [choice, setChoice] = useState<Choice>({
    devices: devSelected.map(({ serialNumber }) => serialNumber),
    unmanagedSwitches: virtualDevSelected.map(({ nodeSn }) => nodeSn),
  });
  const [choiceBefore] = useState(choice);
  const [isMap, setIsMap] = useState(!isReadOnly);
  /** Deferred, so that the tap shows before a long list is drawn. */
  const showsMap = useDeferredValue(isMap);
  /**
   * The choice with which the map is loaded. The map keeps its own ticks, and is reloaded only if the choice changes
   * elsewhere.
   */
  const [loadedMap, setLoadedMap] = useState({ choice, loadCount: 0 });
  const reloadMap = (newChoice: Choice) =>
    setLoadedMap(({ loadCount }) => ({ choice: newChoice, loadCount: loadCount + 1 }));
  const switchesQuery = useUnmanagedSwitches(route.params);
  const unmanagedSwitches: UnmanagedSwitch[] = switchesQuery.data?.list ?? virtualDevList;

  const keysOf = ({ devices, unmanagedSwitches: nodes }: Choice) => [...devices, ...nodes].sort();
  const isChanged = !CompareTwoObj(keysOf(choice), keysOf(choiceBefore));
  useHeader({ title: words('title'), onBack: useWayBack(route, isChanged) });

  /**
   * Takes over what the user has chosen, without the unmanaged switches behind a device that he has just removed, and
   * without changes to what is offline. Returns the choice that results.
   */
  const applyChoice = (wantedChoice: Choice): Choice => {
    const changeableChoice = keepOffline(choice, wantedChoice, candidates, unmanagedSwitches);
    if (!CompareTwoObj(keysOf(changeableChoice), keysOf(wantedChoice))) toast.showCenterTips(words('parentOffline'));
    const { choice: possibleChoice, loss } = correctChoice(choice, changeableChoice, unmanagedSwitches);
    setChoice(possibleChoice);
    if (loss) explainLoss(loss);
    return possibleChoice;
  };
  /** Takes over the ticks on the map. If some of them aren't possible, loads the map again without them. */
  const applyMapChoice = ({ deviceList }: { deviceList?: unknown }) => {
    const mapChoice = choiceOnMap(deviceList, types, choice);
    const hasOldFirmware = (sn: string) =>
      candidates.some((candidate) => candidate.serialNumber === sn && !isSupported(candidate));
    const tickedDevices = mapChoice.devices.filter((sn) => choice.devices.includes(sn) || !hasOldFirmware(sn));
    if (tickedDevices.length < mapChoice.devices.length) toast.showCenterTips(words('versionNotSupport'));
    // The map ticks either switches or gateways. Only gateways have `vuPorts`.
    const isHidden = (device: (typeof devSelected)[number]) => (loqDevList.length ? 'vuPorts' in device : true);
    const hiddenDevices = devSelected
      .filter(
        (device) => isHidden(device) && candidates.every(({ serialNumber }) => serialNumber !== device.serialNumber),
      )
      .map(({ serialNumber }) => serialNumber);
    const wantedChoice = { ...mapChoice, devices: [...tickedDevices, ...hiddenDevices] };
    const newChoice = applyChoice(wantedChoice);
    const tickCount = Array.isArray(deviceList) ? deviceList.length + hiddenDevices.length : 0;
    const isUnticked = keysOf(newChoice).some((id) => !keysOf(wantedChoice).includes(id));
    if (isUnticked || countChosen(newChoice) < tickCount) reloadMap(newChoice);
  };
  const showMap = (isShown: boolean) => {
    if (isShown) reloadMap(choice);
    else if (canSelectVirualDev) void switchesQuery.refetch();
    setIsMap(isShown);
  };

  const submit = () => {
    const chosenDevices = candidates.filter(({ serialNumber }) => choice.devices.includes(serialNumber));
    const chosenSwitches = unmanagedSwitches.filter(({ nodeSn }) => choice.unmanagedSwitches.includes(nodeSn));
    if (!countChosen(choice)) return toast.showCenterTips(words('atLeastOneDev'), 2000);
    getSelectDev?.(chosenDevices, chosenSwitches);
    back({ key: route.key });
  };

  const count = countChosen(choice);
  return (
    <Screen
      scroll={!showsMap}
      style={showsMap && styles.map}
      isReadOnly={isReadOnly}
      top={
        isReadOnly ? undefined : (
          <View style={styles.top}>
            <Text style={type.text}>{words('selectTerminalTip', { workNameEn: workName })}</Text>
            <Segments
              value={isMap}
              onChange={showMap}
              options={[
                { value: true, label: `${words('topoMode')} · ${words('recommend')}` },
                { value: false, label: words('listMode') },
              ]}
            />
          </View>
        )
      }
      foot={
        isReadOnly ? (
          lookOnlyNote(network)
        ) : (
          <View style={styles.foot}>
            <Text style={styles.count}>{words('chosen', { count })}</Text>
            <Button type="primary" onPress={submit} style={[styles.confirm, !count && unusable]}>
              {I18n.t('common.confirm')}
            </Button>
          </View>
        )
      }
    >
      {showsMap ? (
        <TopologyPage
          key={loadedMap.loadCount}
          path="/topo"
          groupId={network.nimboGroupId}
          fields={{
            canSelectDevType: JSON.stringify(types),
            selectedSnList: JSON.stringify([...loadedMap.choice.devices, ...loadedMap.choice.unmanagedSwitches]),
            excludeap: true,
          }}
          commands={{ deviceSelected: applyMapChoice }}
        />
      ) : candidates.length ? (
        <Reading query={switchesQuery}>
          {({ list }) => (
            <DeviceList devices={candidates} unmanagedSwitches={list} choice={choice} onChange={applyChoice} />
          )}
        </Reading>
      ) : (
        <Empty title={words('noUsedDeviceTip')} />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  top: { gap: space.m, paddingVertical: space.m },
  map: { padding: 0 },
  foot: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  count: { ...type.text, flex: 1 },
  confirm: { minWidth: 140 },
});
