import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { panelOf, portsOf } from '#/components/switch/panel';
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
import { readRouted } from './layer3';
import { membersIn, removeVlan } from './vlanMembers';

type Props = ScreenProps<'DevDetailInfoSetVlanList'>;

/** "Gi1, Gi2, aggregate port 3" */
const namesOf = (ports: ShownPort[]) => {
  const groups = [...new Set(ports.map(groupOf).filter((group) => group > 0))];
  const single = ports.filter((port) => groupOf(port) < 1).sort((a, b) => a.port - b.port);
  return listed([
    ...single.map(({ portName, order }) => portName ?? `${order}`),
    ...groups.map((number) => I18n.t('switch.aggrNumber', { number })),
  ]);
};

/** Access ports by their names, trunks with the VLANs that they let through. */
function Members({ ports }: { ports: ShownPort[] }) {
  const trunks = new Map<string, ShownPort[]>();
  for (const port of ports.filter(isTrunk)) {
    const list = toraExNumVlan(port.vlanList);
    trunks.set(list, [...(trunks.get(list) ?? []), port]);
  }
  const access = ports.filter((port) => !isTrunk(port));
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
  const { item, isFep, getVlanList } = route.params;
  useHeader({ title: t('switch.vlanID'), subtitle: getDeviceName(item) });
  const query = useVlans(route.params);
  const mode = query.data?.mode;
  const { data: routed } = useRead(switchVlansKey(item, 'routed'), () => readRouted(route.params));
  const groups = store.getState().switch.aggregatePortData as ShownPort[];
  const ports = portsOf(panelOf(route.params)).filter(isMediumInUse);
  const membersOf = (entry: Vlan) => {
    const names = membersIn(entry);
    return [...ports, ...groups].filter(({ alias }) => alias && names.includes(alias));
  };

  const [removed, setRemoved] = useState<Vlan>();
  const remove = useWrite(
    async (entry: Vlan) => {
      setRemoved(entry);
      const isShown = await changeSwitch(route.params, 'vlanDel', () =>
        removeVlan(route.params, Number(entry.vlanId), ports),
      );
      getVlanList?.();
      return isShown;
    },
    switchVlansKey(item),
    (isShown) => {
      if (isShown !== undefined) toast.showCenterTips(t(isShown ? 'switch.vlanDelSus' : 'switch.vlanDiviSUsNoData'));
    },
  );
  const confirm = (entry: Vlan, members: ShownPort[]) => {
    const wifis = (route.params.network.ssidList ?? []).filter(({ vlanId }) => Number(vlanId) === Number(entry.vlanId));
    ask({
      title: t('switch.sureDelVlan', { vlanValueEn: entry.vlanId }),
      message: [
        members.length ? t('switch.hasBind', { ports: namesOf(members) }) : t('switch.vlanUnused'),
        members.some(isTrunk) && wifis.length
          ? t('switch.vlanWifis', { names: listed(wifis.map(({ ssidName }) => ssidName)) })
          : '',
      ]
        .filter(Boolean)
        .join('\n'),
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
        {({ mode: current, entries }) => (
          <>
            <VlanModeRow device={route.params} mode={current} onChanged={(next) => next === 'FOOL' && back(route)} />
            {isFep ? <Notice tone="primary" text={t('switch.cannotDel')} /> : null}
            {entries.map((entry) => {
              const members = membersOf(entry);
              const id = Number(entry.vlanId);
              const isFixed =
                mode !== 'MANAGE' ||
                id === 1 ||
                entry.forbid ||
                !routed ||
                routed.vlans.includes(id) ||
                members.some(isLayer3Port);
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
