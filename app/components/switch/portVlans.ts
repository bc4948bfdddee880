import { I18n } from '#/core/text/I18n';
import { type FepPanel, getFepPortInfoList } from '#/model/switch/fepPanel';
import { getLoqPortInfoList } from '#/model/switch/loqPanel';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { putPortsAll } from '#/model/switch/putPortsAll';
import { withTenant } from '#/services/cloud/tenants';
import { loqAddPortsToVlan } from '#/services/switch/loq/loqVlans';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { numExTora, vlansIn } from '#/services/switch/vlanText';
import { loqAddPortsToVlanFep } from '#/services/switch/webApi/switchReads';
import { askSwitch } from './askSwitch';
import { demand, demandDone } from './demand';
import { groupRows } from './groupRows';
import { groupOf } from './panel';
import { changesOf, formOf, type PortForm } from './portForm';
import { demandVlans, modelOf, readPort } from './readPort';
import type { SwitchScreenParams } from './switchPage';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>;

export type VlanForm = Pick<PortForm, 'isTrunk' | 'vlan' | 'permitted'>;

/** A port as it is set now. The ports of a group are set together: the first stands for all. */
type Place = {
  port: SwitchPort;
  /** -1 for none. */
  group: number;
  /** The switch's own number for it, or for its group. */
  number: number;
  now: PortForm;
};

const onePerGroup = <P extends Pick<Place, 'group'>>(places: P[]): P[] =>
  places.filter(({ group }, at) => group < 1 || places.findIndex((one) => one.group === group) === at);

const lookInCloud = async (device: Switch, ports: SwitchPort[]): Promise<Place[]> => {
  const rows = device.isLoq ? [] : await groupRows(device);
  const places = ports.map((port) => ({
    port,
    group: Number(rows.find(({ portId }) => Number(portId) === port.port)?.aggregateId ?? -1),
    number: port.port,
  }));
  return Promise.all(
    onePerGroup(places).map(async (place) => ({
      ...place,
      now: formOf(demandVlans(await readPort(device, place.port))),
    })),
  );
};

const lookOnSite = async (device: Switch, ports: SwitchPort[]): Promise<Place[]> => {
  const read = device.isLoq ? getLoqPortInfoList : getFepPortInfoList;
  const panel: FepPanel = await askSwitch(device, (ip, login) => read(ip, login, modelOf(device.item)));
  const { data = [], aggregatePortData: groups = [] } = demand(panel);
  const all = portObjChangeToArray(data);
  return onePerGroup(
    ports.map((port) => {
      const now = all.find((one) => one.port === port.port);
      if (!now) throw new Error(I18n.t('switch.portModFail'));
      const group = groupOf(now);
      const own = groups.find(({ aggregate_port }) => group > 0 && aggregate_port === group) ?? now;
      return { port, group, number: own.port, now: formOf(demandVlans(own)) };
    }),
  );
};

/** All that it carries: a trunk its native VLAN too. */
const carried = ({ isTrunk, vlan, permitted }: VlanForm) => (isTrunk ? vlansIn([...vlansIn(permitted), vlan]) : []);

const write = ({ network, item, fromNimbo, isLoq }: Switch, places: Place[], form: VlanForm) => {
  const { serialNumber: sn, ip = '', kestroUserToken: login = '' } = item;
  const { isTrunk, vlan } = form;
  const vlans = carried(form);
  const type = isTrunk ? 'Trunk' : 'Access';
  const numbers = places.map(({ number }) => number);
  if (fromNimbo) {
    const settings = { type, layer3PortEnable: false, vlan, ...(isTrunk && { vlanList: numExTora(vlans) }) };
    const group = places[0]?.group ?? -1;
    return withTenant(network, () => putPortsAll({ ...settings, ...(group < 1 && { ports: numbers }) }, sn, group));
  }
  return isLoq
    ? loqAddPortsToVlan(ip, login, vlan, numbers, vlans)
    : loqAddPortsToVlanFep(ip, login, { vlanId: vlan, vlanIdList: vlans }, numbers, type);
};

/**
 * Gives ports the VLANs that `wanted` makes of what they have now; without any a port stays as it is. Those that get the same
 * are written together.
 */
export const writeVlans = async (
  device: Switch,
  ports: SwitchPort[],
  wanted: (now: PortForm, port: SwitchPort) => VlanForm | undefined,
) => {
  const look = device.fromNimbo ? lookInCloud : lookOnSite;
  const writes = new Map<string, { places: Place[]; form: VlanForm }>();
  for (const place of await look(device, ports)) {
    const form = wanted(place.now, place.port);
    if (!form) continue;
    // The cloud takes each group for itself.
    const key = JSON.stringify([form.isTrunk, form.vlan, carried(form), device.fromNimbo && place.group]);
    writes.set(key, { form, places: [...(writes.get(key)?.places ?? []), place] });
  }
  for (const { places, form } of writes.values()) {
    const isDone = async () => {
      const seen = await look(
        device,
        places.map(({ port }) => port),
      );
      const set = { ...form, permitted: numExTora(carried(form)) };
      return seen.every(({ now }) => !changesOf({ ...now, ...set }, now).vlan);
    };
    await demandDone(await write(device, places, form), isDone, 'switch.vlanDiviFail');
  }
};
