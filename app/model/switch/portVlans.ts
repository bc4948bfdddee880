import { ensureSuccess, sayHalfMade } from '#/core/changes/ensureSuccess';
import { readModifyWrite } from '#/core/changes/readModifyWrite';
import { I18n } from '#/core/text/I18n';
import type { PortSettings } from '#/services/switch/cloud/ports';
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
  /** `current` has been edited, and is still to be written. */
  isEdited?: true;
};

const onePerGroup = <P extends Pick<PortState, 'group'>>(ports: P[]): P[] =>
  ports.filter(({ group }, index) => group < 1 || ports.findIndex((port) => port.group === group) === index);

const readInCloud = async (device: SwitchTarget, ports: SwitchPort[]): Promise<PortState[]> => {
  const rows = device.isLoq ? [] : await readGroupRows(device);
  const groupedPorts = ports.map((port) => ({
    port,
    group: Number(rows.find(({ portId }) => Number(portId) === port.port)?.aggregateId ?? -1),
    number: port.port,
  }));
  const readState = async (groupedPort: (typeof groupedPorts)[number]) => ({
    ...groupedPort,
    current: formOf(demandVlans(await readPort(device, groupedPort.port))),
  });
  return Promise.all(onePerGroup(groupedPorts).map(readState));
};

const readOnSite = async (device: SwitchTarget, ports: SwitchPort[]): Promise<PortState[]> => {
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
export const carriedVlansOf = ({ isTrunk, vlan, permitted }: VlanForm) =>
  isTrunk ? vlansIn([...vlansIn(permitted), vlan]) : [];

/** Gives several ports of a switch, or a group of joined ports, the same VLANs, on site or through the cloud. */
const writePorts = (device: SwitchTarget, portStates: PortState[], form: VlanForm, isDone: () => Promise<boolean>) => {
  const { serialNumber: sn } = device.item;
  const { isTrunk, vlan } = form;
  const vlans = carriedVlansOf(form);
  const type = isTrunk ? 'Trunk' : 'Access';
  const numbers = portStates.map(({ number }) => number);
  const group = portStates[0]?.group ?? -1;
  const settings: PortSettings = {
    ports: group < 1 ? numbers : undefined,
    type,
    layer3PortEnable: false,
    vlan,
    vlanList: isTrunk ? numExTora(vlans) : undefined,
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
const keyOf = (form: VlanForm) => JSON.stringify([form.isTrunk, form.vlan, carriedVlansOf(form)]);

const areSame = (portStates: PortState[], otherStates: PortState[]) =>
  portStates.every(({ port, current }) =>
    otherStates.some((otherState) => otherState.port === port && keyOf(otherState.current) === keyOf(current)),
  );

/** Groups the ports that get the same VLANs: they are written together. */
const batchesOf = (portStates: PortState[], fromNimbo: boolean): PortState[][] => {
  const batches = new Map<string, PortState[]>();
  for (const portState of portStates) {
    // The cloud takes one group at a time.
    const key = `${keyOf(portState.current)} ${fromNimbo && portState.group}`;
    batches.set(key, [...(batches.get(key) ?? []), portState]);
  }
  return [...batches.values()];
};

/**
 * Changes the VLANs of ports. `vlansFor` returns the new VLANs of a port, or undefined if it stays as it is. What other
 * users change at the same time stays. Throws `HalfMade` if only some of the ports are changed.
 */
export const writeVlans = (
  device: SwitchTarget,
  ports: SwitchPort[],
  vlansFor: (currentForm: PortForm, port: SwitchPort) => VlanForm | undefined,
): Promise<void> => {
  const read = device.fromNimbo ? readInCloud : readOnSite;
  const edit = (portStates: PortState[]) =>
    portStates.map((portState): PortState => {
      const form = vlansFor(portState.current, portState.port);
      if (!form || keyOf(form) === keyOf(portState.current)) return portState;
      return { ...portState, current: { ...portState.current, ...form }, isEdited: true };
    });
  const write = async (portStates: PortState[]) => {
    const editedStates = portStates.filter(({ isEdited }) => isEdited);
    for (const [index, batch] of batchesOf(editedStates, device.fromNimbo).entries()) {
      // All ports of a batch get the same VLANs.
      const form = batch.at(-1)?.current as PortForm;
      const writtenPorts = batch.map(({ port }) => port);
      const isDone = async () =>
        (await read(device, writtenPorts)).every(({ current }) => keyOf(current) === keyOf(form));
      await writePorts(device, batch, form, isDone).catch(sayHalfMade(index > 0));
    }
  };
  return readModifyWrite({ read: () => read(device, ports), write, isSame: areSame }, edit);
};
