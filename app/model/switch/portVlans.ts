import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { I18n } from '#/core/text/I18n';
import { loqAddPortsToVlan } from '#/services/switch/loq/loqVlans';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { numExTora, vlansIn } from '#/services/switch/vlanText';
import { loqAddPortsToVlanFep } from '#/services/switch/webApi/switchReads';
import { askSwitch } from './askSwitch';
import { changeAtSwitch } from './atSwitch';
import { type FepPanel, getFepPortInfoList } from './fepPanel';
import { getLoqPortInfoList } from './loqPanel';
import { portObjChangeToArray } from './panelRows';
import { formOf, type PortForm } from './portForm';
import { groupOf, readGroupRows } from './portGroup';
import { putPortsAll } from './putPortsAll';
import { demandVlans, modelOf, readPort } from './readPort';
import type { SwitchTarget } from './SwitchTarget';

export type VlanForm = Pick<PortForm, 'isTrunk' | 'vlan' | 'permitted'>;

/** A port as it is set now. The ports of a group are set together: the first stands for all. */
type PortState = {
  port: SwitchPort;
  /** -1 for none. */
  group: number;
  /** The switch's own number for it, or for its group. */
  number: number;
  current: PortForm;
  /** `now` is still to be written. */
  isNew?: true;
};

const onePerGroup = <P extends Pick<PortState, 'group'>>(places: P[]): P[] =>
  places.filter(({ group }, index) => group < 1 || places.findIndex((place) => place.group === group) === index);

const lookInCloud = async (device: SwitchTarget, ports: SwitchPort[]): Promise<PortState[]> => {
  const rows = device.isLoq ? [] : await readGroupRows(device);
  const places = ports.map((port) => ({
    port,
    group: Number(rows.find(({ portId }) => Number(portId) === port.port)?.aggregateId ?? -1),
    number: port.port,
  }));
  return Promise.all(
    onePerGroup(places).map(async (place) => ({
      ...place,
      current: formOf(demandVlans(await readPort(device, place.port))),
    })),
  );
};

const lookOnSite = async (device: SwitchTarget, ports: SwitchPort[]): Promise<PortState[]> => {
  const read = device.isLoq ? getLoqPortInfoList : getFepPortInfoList;
  const panel: FepPanel = await ensureSuccess(askSwitch(device, (ip, login) => read(ip, login, modelOf(device.item))));
  const { data = [], aggregatePortData: groups = [] } = panel;
  const allPorts = portObjChangeToArray(data);
  return onePerGroup(
    ports.map((port) => {
      const currentPort = allPorts.find((otherPort) => otherPort.port === port.port);
      if (!currentPort) throw new Error(I18n.t('switch.portModFail'));
      const group = groupOf(currentPort);
      const settingsOwner = groups.find(({ aggregate_port }) => group > 0 && aggregate_port === group) ?? currentPort;
      return { port, group, number: settingsOwner.port, current: formOf(demandVlans(settingsOwner)) };
    }),
  );
};

/** Returns the VLANs that a trunk carries, with its native one. */
export const carried = ({ isTrunk, vlan, permitted }: VlanForm) =>
  isTrunk ? vlansIn([...vlansIn(permitted), vlan]) : [];

const write = (device: SwitchTarget, places: PortState[], form: VlanForm, isDone: () => Promise<boolean>) => {
  const { serialNumber: sn } = device.item;
  const { isTrunk, vlan } = form;
  const vlans = carried(form);
  const type = isTrunk ? 'Trunk' : 'Access';
  const numbers = places.map(({ number }) => number);
  const group = places[0]?.group ?? -1;
  const settings = {
    ...(group < 1 && { ports: numbers }),
    type,
    layer3PortEnable: false,
    vlan,
    ...(isTrunk && { vlanList: numExTora(vlans) }),
  };
  return changeAtSwitch(
    device,
    () => putPortsAll(settings, sn, group),
    (ip, login) =>
      device.isLoq
        ? loqAddPortsToVlan(ip, login, vlan, numbers, vlans)
        : loqAddPortsToVlanFep(ip, login, { vlanId: vlan, vlanIdList: vlans }, numbers, type),
    isDone,
  );
};

/** Returns what is written, as a text to compare. */
const keyOf = (form: VlanForm) => JSON.stringify([form.isTrunk, form.vlan, carried(form)]);

const areSame = (some: PortState[], others: PortState[]) =>
  some.every(({ port, current: currentForm }) =>
    others.some((portState) => portState.port === port && keyOf(portState.current) === keyOf(currentForm)),
  );

/**
 * Sets the VLANs of ports. `wanted` returns the new VLANs of a port, or undefined if it stays as it is. Ports that get
 * the same are written together. Keeps what others change at the same time.
 */
export const writeVlans = (
  device: SwitchTarget,
  ports: SwitchPort[],
  wanted: (currentForm: PortForm, port: SwitchPort) => VlanForm | undefined,
): Promise<void> => {
  const look = device.fromNimbo ? lookInCloud : lookOnSite;
  const writeAll = async (next: PortState[]) => {
    const writes = new Map<string, { places: PortState[]; form: VlanForm }>();
    for (const portState of next.filter(({ isNew }) => isNew)) {
      // The cloud takes one group at a time.
      const key = `${keyOf(portState.current)} ${device.fromNimbo && portState.group}`;
      writes.set(key, { form: portState.current, places: [...(writes.get(key)?.places ?? []), portState] });
    }
    for (const { places, form } of writes.values()) {
      const set = places.map(({ port }) => port);
      const isDone = async () =>
        (await look(device, set)).every(({ current: currentForm }) => keyOf(currentForm) === keyOf(form));
      await write(device, places, form, isDone);
    }
  };
  const edit = (places: PortState[]) =>
    places.map((portState): PortState => {
      const form = wanted(portState.current, portState.port);
      if (!form || keyOf(form) === keyOf(portState.current)) return portState;
      return { ...portState, current: { ...portState.current, ...form }, isNew: true };
    });
  return readModifyWrite({ read: () => look(device, ports), write: writeAll, isSame: areSame }, edit);
};
