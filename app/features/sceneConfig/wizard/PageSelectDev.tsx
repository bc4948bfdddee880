import { useDeferredValue, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { space, type, unusable } from '#/components/theme';
import { TopologyPage } from '#/components/web/TopologyPage';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { callInTenant } from '#/services/cloud/tenants';
import { getVirtualDevList } from '#/services/cloud/topology';
import { type Choice, choiceOnMap, choose, isSupported, type Loss, type UnmanagedSwitch } from './devices/choice';
import { DeviceList } from './devices/DeviceList';

const words = (key: string, params?: object) => I18n.t(`pageSelectDev.${key}`, params);

const tellOf = (loss: Loss) => {
  const gotIt = [{ text: I18n.t('common.gotit') }];
  if (loss.kind === 'withDevice') return tell('common.notice', words('moveDevTip'), gotIt);
  const { parentSn = '', parentPort = '' } = loss.node;
  tell('common.notice', words('moveVirDevTip', { parentSn, parentPort }), gotIt);
};

/** Lets the user choose the gateways or switches of a business, on the cloud's map of the network or in a list. */
export default function PageSelectDev({ route }: ScreenProps<'PageSelectDev'>) {
  const { network, workName = '', devSelected = [], loqDevList = [], gwDevList = [], getSelectDev } = route.params;
  const { canSelectVirualDev = false, virtualDevList = [], virtualDevSelected = [] } = route.params;
  const candidates = loqDevList.length ? loqDevList : gwDevList;
  const types = [...(loqDevList.length ? ['LOQ', 'FEP', 'SWITCH'] : ['VUX', 'ZOQ'])];
  if (canSelectVirualDev) types.push('FOOL');

  const [choice, setChoice] = useState<Choice>({
    devices: devSelected.map(({ serialNumber }) => serialNumber),
    virtuals: virtualDevSelected.map(({ nodeSn }) => nodeSn),
  });
  const [isMap, setIsMap] = useState(true);
  /** Deferred, so that the tap shows before a long list is drawn. */
  const showsMap = useDeferredValue(isMap);
  /**
   * The choice with which the map is loaded. The map keeps its own ticks, and is reloaded only if the choice changes elsewhere.
   */
  const [onMap, setOnMap] = useState({ choice, times: 0 });
  const nodes = useRead(['unmanaged switches', `${network.nimboGroupId}`, `${canSelectVirualDev}`], async () => {
    if (!canSelectVirualDev) return { list: [] };
    const reply = await callInTenant(network, () => getVirtualDevList(network.nimboGroupId));
    if (!reply.success) return virtualDevList.length ? { list: virtualDevList as UnmanagedSwitch[] } : reply;
    // The cloud lists all switches.
    return { list: (reply.nodeList ?? []).filter(({ swType }) => swType === 'FOOL') as UnmanagedSwitch[] };
  });
  const known: UnmanagedSwitch[] = nodes.data?.list ?? virtualDevList;

  useHeader({ title: words('title') });

  const take = (next: Choice): Choice => {
    const { choice: taken, loss } = choose(choice, next, known);
    setChoice(taken);
    if (loss) tellOf(loss);
    return taken;
  };
  const takeFromMap = ({ deviceList }: { deviceList?: unknown }) => {
    const ticked = choiceOnMap(deviceList, types, choice);
    const isOld = (sn: string) =>
      candidates.some((candidate) => candidate.serialNumber === sn && !isSupported(candidate));
    const devices = ticked.devices.filter((sn) => choice.devices.includes(sn) || !isOld(sn));
    if (devices.length < ticked.devices.length) toast.showCenterTips(words('versionNotSupport'));
    const taken = take({ ...ticked, devices });
    const ticks = Array.isArray(deviceList) ? deviceList.length : 0;
    if (taken.devices.length + taken.virtuals.length < ticks)
      setOnMap(({ times }) => ({ choice: taken, times: times + 1 }));
  };
  const showMap = (next: boolean) => {
    if (next) setOnMap(({ times }) => ({ choice, times: times + 1 }));
    else if (canSelectVirualDev) void nodes.refetch();
    setIsMap(next);
  };

  const submit = () => {
    const devices = candidates.filter(({ serialNumber }) => choice.devices.includes(serialNumber));
    const virtuals = known.filter(({ nodeSn }) => choice.virtuals.includes(nodeSn));
    if (!devices.length && !virtuals.length) return toast.showCenterTips(words('atLeastOneDev'), 2000);
    getSelectDev?.(devices, virtuals);
    back({ key: route.key });
  };

  const count = choice.devices.length + choice.virtuals.length;
  return (
    <Screen
      scroll={!showsMap}
      style={showsMap && styles.map}
      top={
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
      }
      foot={
        <View style={styles.foot}>
          <Text style={styles.count}>{words('chosen', { count })}</Text>
          <Button type="primary" onPress={submit} style={[styles.confirm, !count && unusable]}>
            {I18n.t('common.confirm')}
          </Button>
        </View>
      }
    >
      {showsMap ? (
        <TopologyPage
          key={onMap.times}
          path="/topo"
          groupId={network.nimboGroupId}
          fields={{
            canSelectDevType: JSON.stringify(types),
            selectedSnList: JSON.stringify([...onMap.choice.devices, ...onMap.choice.virtuals]),
            excludeap: true,
          }}
          commands={{ deviceSelected: takeFromMap }}
        />
      ) : candidates.length ? (
        <Reading query={nodes}>
          {({ list }) => <DeviceList devices={candidates} nodes={list} choice={choice} onChange={take} />}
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
