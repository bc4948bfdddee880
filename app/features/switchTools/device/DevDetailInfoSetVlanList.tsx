import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { ordersOf, panelOf, portsOf } from '#/components/switch/panel';
import { useVlans } from '#/components/switch/useVlans';
import { VlanModeRow } from '#/components/switch/VlanModeRow';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { switchVlansKey } from '#/model/readKeys';
import type { ShownPort } from '#/model/switch/panelRows';
import { groupOf } from '#/model/switch/portGroup';
import { isLayer3Port, isMediumInUse, isTrunk } from '#/model/switch/portState';
import type { Vlan } from '#/model/switch/vlans';
import { toraExNumVlan } from '#/services/switch/vlanText';
import { changeSwitch } from './changeSwitch';
import { DeleteButton } from './DeleteButton';
import { readRouted } from './layer3';
import { membersIn, removeVlan } from './vlanMembers';

type Props = ScreenProps<'DevDetailInfoSetVlanList'>;

const DEFAULT_VLAN = 1;

/**
 * Returns the numbers of ports as a text. Ports that are joined are named once, by their group: "1, 2, Aggregate port 3".
 */
const namesOf = (ports: ShownPort[]) => {
  const groups = [...new Set(ports.map(groupOf).filter((group) => group > 0))];
  const singlePorts = ports.filter((port) => groupOf(port) < 1);
  return listed([
    ...(singlePorts.length ? [ordersOf(singlePorts)] : []),
    ...groups.map((number) => I18n.t('switch.aggrNumber', { number })),
  ]);
};

/**
 * Lists the ports that carry a VLAN: first those in no other VLAN (access), then those in several (trunk), with all the
 * VLANs that these let through. Says so if there are none.
 */
function Members({ ports }: { ports: ShownPort[] }) {
  if (!ports.length) return <Text style={type.note}>{I18n.t('switch.vlanNoPort')}</Text>;
  const accessPorts = ports.filter((port) => !isTrunk(port));
  const trunks = ports.filter(isTrunk);
  const vlanLists = [...new Set(trunks.map(({ vlanList }) => toraExNumVlan(vlanList)))];
  return (
    <>
      {accessPorts.length ? (
        <Text style={type.text}>
          <Text style={styles.kind}>Access </Text>
          {namesOf(accessPorts)}
        </Text>
      ) : null}
      {vlanLists.map((list) => (
        <Text key={list} style={type.text}>
          <Text style={styles.kind}>Trunk </Text>
          {namesOf(trunks.filter(({ vlanList }) => toraExNumVlan(vlanList) === list))}{' '}
          <Text style={type.note}>{I18n.t('switch.letsThrough', { list })}</Text>
        </Text>
      ))}
    </>
  );
}

/**
 * Lists the VLANs of a switch, each with the ports that carry it. If the switch manages VLANs ("MANAGE"), the user can
 * add and delete them. Once he makes it plug and play ("FOOL"), it has none, and the screen closes.
 */
export default function DevDetailInfoSetVlanList({ route }: Props) {
  const t = I18n.t;
  const { item, isFep, getVlanList } = route.params;
  useHeader({ title: t('switch.vlanID'), subtitle: getDeviceName(item) });
  const query = useVlans(route.params);
  const mode = query.data?.mode;
  const { data: routing } = useRead(switchVlansKey(item, 'routed'), () => readRouted(route.params));
  const groups = store.getState().switch.aggregatePortData as ShownPort[];
  const ports = portsOf(panelOf(route.params)).filter(isMediumInUse);
  const membersOf = (entry: Vlan) => {
    const names = membersIn(entry);
    return [...ports, ...groups].filter(({ alias }) => alias && names.includes(alias));
  };

  /**
   * Returns whether a VLAN can't be deleted: the switch needs it, it has a layer-3 interface, or that isn't known yet.
   */
  const isFixed = (entry: Vlan, members: ShownPort[]) => {
    const id = Number(entry.vlanId);
    if (mode !== 'MANAGE' || id === DEFAULT_VLAN || entry.forbid) return true;
    return !routing || routing.vlans.includes(id) || members.some(isLayer3Port);
  };

  const [removedVlan, setRemovedVlan] = useState<Vlan>();
  const remove = useWrite(
    async (entry: Vlan) => {
      setRemovedVlan(entry);
      const isShown = await changeSwitch(route.params, 'vlanDel', () =>
        removeVlan(route.params, Number(entry.vlanId), ports),
      );
      getVlanList?.();
      return isShown;
    },
    switchVlansKey(item),
    (isShown) => toast.showCenterTips(t(isShown ? 'switch.vlanDelSus' : 'switch.vlanDiviSUsNoData')),
  );
  /** Asks before a VLAN is deleted. Names the ports and Wi-Fis that use it. */
  const confirm = (entry: Vlan, members: ShownPort[]) => {
    const wifis = (route.params.network.ssidList ?? []).filter(({ vlanId }) => Number(vlanId) === Number(entry.vlanId));
    const notes = [members.length ? t('switch.hasBind', { ports: namesOf(members) }) : t('switch.vlanUnused')];
    if (members.some(isTrunk) && wifis.length)
      notes.push(t('switch.vlanWifis', { names: listed(wifis.map(({ ssidName }) => ssidName)) }));
    ask({
      title: t('switch.sureDelVlan', { vlanValueEn: entry.vlanId }),
      message: notes.join('\n'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.delete'), onPress: () => remove.run(entry) }],
    });
  };
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        mode === 'MANAGE' ? (
          <Button
            type="primary"
            disabled={remove.isBusy}
            onPress={() => navigate('DevDetailInfoAddVlan', route.params)}
          >
            {t('switch.addVlan')}
          </Button>
        ) : undefined
      }
    >
      <Reading query={query} failure={t('switch.vlansUnread')}>
        {({ mode: currentMode, entries }) => (
          <>
            <VlanModeRow
              device={route.params}
              mode={currentMode}
              onChanged={(newMode) => newMode === 'FOOL' && back(route)}
            />
            {/* Managed switches (`isFep`) need some of the VLANs. */}
            {isFep ? <Notice tone="primary" text={t('switch.cannotDel')} /> : null}
            {entries.map((entry) => {
              const members = membersOf(entry);
              const id = Number(entry.vlanId);
              return (
                <Card
                  key={id}
                  title={`VLAN ${id}`}
                  more={
                    isFixed(entry, members) ? undefined : (
                      <DeleteButton
                        disabled={remove.isBusy}
                        loading={remove.isBusy && removedVlan?.vlanId === entry.vlanId}
                        onPress={() => confirm(entry, members)}
                      />
                    )
                  }
                >
                  <Members ports={members} />
                </Card>
              );
            })}
          </>
        )}
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({ kind: { ...type.label } });
