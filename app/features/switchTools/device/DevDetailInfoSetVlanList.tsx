import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { processError, reportSwitchChange } from '#/components/switch/switchPage';
import { type } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import type { ShownPort } from '#/model/switch/panelRows';
import { callInTenant } from '#/services/cloud/tenants';
import { getL3InterfaceInfoNimbo, type L3Interface } from '#/services/switch/cloud/layer3';
import { toraExNumVlan } from '#/services/switch/vlanText';
import { getL3InterfaceInfo } from '#/services/switch/webApi/switchReads';
import { Unreached } from './groups';
import { groupOf, panelOf, portsOf } from './panel';
import { MOST_VLANS, readVlanEntries, removeVlan } from './vlanMembers';

type Props = ScreenProps<'DevDetailInfoSetVlanList'>;
type Entry = Awaited<ReturnType<typeof readVlanEntries>>[number];

const readInterfaces = async ({
  network,
  item,
  fromNimbo,
  routeAbility,
}: Props['route']['params']): Promise<L3Interface[]> => {
  if (!routeAbility?.isSupport) return [];
  if (fromNimbo) return (await callInTenant(network, () => getL3InterfaceInfoNimbo(item.serialNumber))).data ?? [];
  return (await getL3InterfaceInfo(item.ip ?? '', item.kestroUserToken ?? '')).data?.list ?? [];
};

/** "Gi1, Gi2, aggregate port 3" */
const namesOf = (ports: ShownPort[]) => {
  const groups = [...new Set(ports.map(groupOf).filter((group) => group > 0))];
  return [
    ...ports.filter((port) => groupOf(port) < 1).map(({ portName, order }) => portName ?? `${order}`),
    ...groups.map((number) => I18n.t('switch.aggrNumber', { number })),
  ].join(', ');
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
  const { network, item, isFep, fromNimbo, getVlanList } = route.params;
  useHeader({ title: t('switch.vlanID'), subtitle: item.aliasName });
  const read = useRead(['switchVlans', item.serialNumber, `${fromNimbo}`, 'entries'], async () => {
    const entries = await readVlanEntries(route.params);
    return { entries, interfaces: await readInterfaces(route.params) };
  });
  const groups = store.getState().switch.aggregatePortData as ShownPort[];
  const ports = portsOf(panelOf(route.params));
  const membersOf = (entry: Entry) => {
    const names = `${entry.ports}`.split(',');
    return [...ports, ...groups].filter(({ alias }) => alias && names.includes(alias));
  };

  const remove = useWrite(
    async ({ vlanId }: Entry) => {
      try {
        await removeVlan(route.params, Number(vlanId), ports);
      } catch (error) {
        if (!(error instanceof Unreached)) throw error;
        await processError(network);
        return undefined;
      }
      getVlanList?.();
      return reportSwitchChange('vlanDel');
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
    navigate('DevDetailInfoSetVlanListMore', {
      ...route.params,
      key: 'addVlan',
      getVlanList: () => void read.refetch(),
    });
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
        {({ entries, interfaces }) => (
          <>
            {isFep ? <Notice tone="primary" text={t('switch.cannotDel')} /> : null}
            {entries.map((entry) => {
              const members = membersOf(entry);
              const id = Number(entry.vlanId);
              const routes = interfaces.some(({ iftype, vlan }) => iftype === 'svi' && Number(vlan) === id);
              const isFixed =
                id === 1 ||
                entry.forbid ||
                routes ||
                members.some(({ switchPortEnable }) => switchPortEnable === 'false');
              return (
                <Card
                  key={id}
                  title={`VLAN ${id}`}
                  more={
                    isFixed ? undefined : (
                      <Button type="text" size="small" disabled={remove.isBusy} onPress={() => confirm(entry, members)}>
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
