import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { groupOf, isInUse, panelOf, portsOf } from '#/components/switch/panel';
import { type } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import type { ShownPort } from '#/model/switch/panelRows';
import { toraExNumVlan } from '#/services/switch/vlanText';
import { changeSwitch } from './changeSwitch';
import { readRouted } from './layer3';
import { MOST_VLANS, membersIn, readVlanEntries, removeVlan } from './vlanMembers';

type Props = ScreenProps<'DevDetailInfoSetVlanList'>;
type Entry = Awaited<ReturnType<typeof readVlanEntries>>[number];

/** "Gi1, Gi2, aggregate port 3" */
const namesOf = (ports: ShownPort[]) => {
  const groups = [...new Set(ports.map(groupOf).filter((group) => group > 0))];
  const single = ports.filter((port) => groupOf(port) < 1).sort((a, b) => a.port - b.port);
  return listed([
    ...single.map(({ portName, order }) => portName ?? `${order}`),
    ...groups.map((number) => I18n.t('switch.aggrNumber', { number })),
  ]);
};

/** Access ports by their names, trunks with what they let through. */
function Members({ ports }: { ports: ShownPort[] }) {
  const trunks = new Map<string, ShownPort[]>();
  for (const port of ports.filter((one) => one.type === 'Trunk')) {
    const list = toraExNumVlan(port.vlanList);
    trunks.set(list, [...(trunks.get(list) ?? []), port]);
  }
  const access = ports.filter((port) => port.type !== 'Trunk');
  if (!ports.length) return <Text style={type.note}>{I18n.t('switch.vlanNoPort')}</Text>;
  return (
    <>
      {access.length ? (
        <Text style={type.text}>
          <Text style={styles.kind}>Access </Text>
          {namesOf(access)}
        </Text>
      ) : null}
      {[...trunks].map(([list, some]) => (
        <Text key={list} style={type.text}>
          <Text style={styles.kind}>Trunk </Text>
          {namesOf(some)} <Text style={type.note}>{I18n.t('switch.letsThrough', { list })}</Text>
        </Text>
      ))}
    </>
  );
}

/** The VLANs of a switch, with the ports that carry them. */
export default function DevDetailInfoSetVlanList({ route }: Props) {
  const t = I18n.t;
  const { item, isFep, fromNimbo, getVlanList } = route.params;
  useHeader({ title: t('switch.vlanID'), subtitle: item.aliasName });
  const read = useRead(['switchVlans', item.serialNumber, `${fromNimbo}`, 'entries'], async () => {
    const entries = await readVlanEntries(route.params);
    return { entries, routed: (await readRouted(route.params)).vlans };
  });
  const groups = store.getState().switch.aggregatePortData as ShownPort[];
  const ports = portsOf(panelOf(route.params)).filter(isInUse);
  const membersOf = (entry: Entry) => {
    const names = membersIn(entry);
    return [...ports, ...groups].filter(({ alias }) => alias && names.includes(alias));
  };

  const [removed, setRemoved] = useState<Entry>();
  const remove = useWrite(
    async (entry: Entry) => {
      setRemoved(entry);
      const isShown = await changeSwitch(route.params, 'vlanDel', () =>
        removeVlan(route.params, Number(entry.vlanId), ports),
      );
      getVlanList?.();
      return isShown;
    },
    ['switchVlans', item.serialNumber],
    (isShown) => {
      if (isShown !== undefined) toast.showCenterTips(t(isShown ? 'switch.vlanDelSus' : 'switch.vlanDiviSUsNoData'));
    },
  );
  const confirm = (entry: Entry, members: ShownPort[]) =>
    ask({
      title: t('switch.sureDelVlan', { vlanValueEn: entry.vlanId }),
      message: members.length ? t('switch.hasBind', { ports: namesOf(members) }) : t('switch.vlanUnused'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.delete'), onPress: () => remove.run(entry) }],
    });
  const most = isFep ? MOST_VLANS.managed : MOST_VLANS.smart;
  const add = (count: number) => {
    if (count >= most) return toast.showCenterTips(t('switch.vlanNumLimit', { vlanLenEn: most }));
    navigate('DevDetailInfoAddVlan', route.params);
  };
  return (
    <Screen
      refreshing={read.isRefetching}
      onRefresh={() => void read.refetch()}
      foot={
        read.data ? (
          <Button type="primary" disabled={remove.isBusy} onPress={() => add(read.data?.entries.length ?? 0)}>
            {t('switch.addVlan')}
          </Button>
        ) : undefined
      }
    >
      <Reading read={read} failure={t('switch.vlansUnread')}>
        {({ entries, routed }) => (
          <>
            {isFep ? <Notice tone="primary" text={t('switch.cannotDel')} /> : null}
            {entries.map((entry) => {
              const members = membersOf(entry);
              const id = Number(entry.vlanId);
              const isFixed =
                id === 1 ||
                entry.forbid ||
                routed.includes(id) ||
                members.some(({ switchPortEnable }) => switchPortEnable === 'false');
              return (
                <Card
                  key={id}
                  title={`VLAN ${id}`}
                  more={
                    isFixed ? undefined : (
                      <Button
                        type="text"
                        size="small"
                        disabled={remove.isBusy}
                        loading={remove.isBusy && removed?.vlanId === entry.vlanId}
                        onPress={() => confirm(entry, members)}
                      >
                        {t('common.delete')}
                      </Button>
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
