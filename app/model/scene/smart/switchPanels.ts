import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import type { VlanPool } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import type { VirtualDevice } from '#/services/cloud/topology';
import { portsList, slotInfo } from '#/services/switch/cloud/panel';
import type { SwitchSlot } from '#/services/switch/SwitchPort';
import { vlansIn } from '#/services/switch/vlanText';
import { checkLoqSta, isGateway } from '../config/portMarks';
import { FREE_PORT, portMarkOf, portsOf, type ScenePort, type SceneSwitch, withPorts } from '../config/SceneSwitch';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { IPTV_NAME } from '../config/sceneDefaults';
import { readSwitchPanels, type SwitchPanel } from '../readSwitchPanels';
import { readVlanPools } from './asking';
import { createTelevision } from './getSmartSceneIptvInfo';
import { getSmartSceneLineNetList } from './getSmartSceneLineNetList';

type PanelResult = { code: number; msg: string; loqPortsList?: SceneSwitch['loqPortsList'] };

/**
 * Reads through the cloud the ports on the front of a switch, with their VLANs. Never throws: `code` is 0 if all went
 * well.
 */
export const getSwDevPanel = async (
  { serialNumber, productClass }: DeviceRecord,
  network: NetworkRecord,
): Promise<PanelResult> => {
  const slots = await callInTenant(network, () => slotInfo(serialNumber));
  if (!slots.success || !slots.data) return { code: -1003, msg: slots.msg };
  const [firstSlot] = slots.data;
  const ports = await portsList(network, serialNumber, productClass, firstSlot?.devId, firstSlot?.slotId);
  if (ports.code !== 0) return { code: -1004, msg: ports.msg };
  const panels = (ports.data ?? []).map((slot: SwitchSlot) => ({ ...slot, data: slot.data ?? [] }));
  if (!panels.length) return { code: -1005, msg: I18n.t('utils.getPanelInfoFail') };

  const withNumbers = (port: ScenePort): ScenePort => {
    if (!port.portName) return port;
    const vlan = Number(port.vlan) || 1;
    return { ...port, vlan, vlanList: port.vlanList?.length ? vlansIn(port.vlanList) : [vlan] };
  };
  const { loqPortsList } = withPorts({ serialNumber, loqPortsList: panels }, withNumbers);
  return { code: 0, msg: '', loqPortsList };
};

type SwitchSituation = {
  code: number;
  msg: string;
  /** The network's switches. Each port has the mark of the item that has taken it, or -1. */
  loqDevList: SwitchPanel[];
  /** The wired businesses, with whole switches in place of mere serial numbers. */
  lineNetList: SceneBusinessItem[];
};

/** Returns the network's online switches, with marks on the ports to our devices. Throws if they can't be read. */
export const readLinkedSwitches = async (network: NetworkRecord, onlyDivided?: boolean): Promise<SwitchPanel[]> => {
  const panels = await readSwitchPanels(network, { onlyDivided, mayLoseSwitches: true });
  const switches = await checkLoqSta(panels, network);
  if (switches.length < panels.length) throw new Error(I18n.t('utils.getPanelInfoFail'));
  return switches;
};

/** Marks on each port which business has it, by the port's VLAN. */
const withBusinessMarks = (panel: SwitchPanel, businesses: SceneBusinessItem[], television?: VlanPool): SwitchPanel => {
  const marks = new Map<number, number>();
  for (const business of businesses) if (business.isOpen) marks.set(Number(business.vlan), portMarkOf(business));
  if (television) marks.set(Number(television.vlanId), portMarkOf(createTelevision()));
  return withPorts(
    panel,
    (port): ScenePort => ({ ...port, portSelectStatus: marks.get(Number(port.vlan)) ?? FREE_PORT }),
  );
};

/**
 * Returns the project's online switches, with a mark on each port that says which wired network or television has taken
 * it, and the wired networks with their switches. `wired`: the wired networks, if they have been read already. Never
 * throws: `code` is 0 if all went well.
 */
export const initSmartSceneSwList = async (
  network: NetworkRecord,
  fromNimbo = true,
  wired?: SceneBusinessItem[],
): Promise<SwitchSituation> => {
  try {
    const vlans = await readVlanPools(network, true);
    const [businesses, switches] = await Promise.all([
      wired ?? getSmartSceneLineNetList(network, fromNimbo, vlans),
      readLinkedSwitches(network),
    ]);

    const television = vlans.find(({ desc }) => desc === IPTV_NAME);
    const loqDevList = switches.map((panel) => withBusinessMarks(panel, businesses, television));
    const withWholeSwitches = (business: SceneBusinessItem): SceneBusinessItem => ({
      ...business,
      devSelected: business.devSelected.map((device) => ({
        ...device,
        ...loqDevList.find(({ serialNumber }) => serialNumber === device.serialNumber),
      })),
    });
    return { code: 0, msg: '', loqDevList, lineNetList: businesses.map(withWholeSwitches) };
  } catch (error) {
    return { code: -1, msg: failed(error).msg, loqDevList: [], lineNetList: wired ?? [] };
  }
};

/**
 * Returns the switches and the gateway's marks, with the ports to which `devices` are connected marked as taken by a
 * wired network (`keyId`). `devices`: devices that the system doesn't manage, such as a television, which the user has
 * entered by hand. `vuPortSelected`: the marks of the gateway's LAN ports. A mark of 0 stays.
 */
export const markVirtualLinkedStatus = <S extends SceneSwitch>(
  switches: S[] = [],
  vuPortSelected: number[] = [],
  devices: VirtualDevice[] = [],
  keyId: number,
): { swDevList: S[]; vuPorts: number[] } => {
  const mark = portMarkOf({ keyId });
  const isLinkedTo = (device: S, order: number) =>
    devices.some(({ parentSn, parentPortId }) => parentSn === device.serialNumber && Number(parentPortId) === order);
  const linkedLanPorts = devices
    .filter(({ parentProductType }) => isGateway(parentProductType))
    .map(({ parentPortId }) => Number(parentPortId) - 1);
  return {
    swDevList: switches.map((device) =>
      portsOf(device).some(({ order }) => isLinkedTo(device, order))
        ? withPorts(
            device,
            (port): ScenePort => (isLinkedTo(device, port.order) ? { ...port, portSelectStatus: mark } : port),
          )
        : device,
    ),
    vuPorts: vuPortSelected.map((oldMark, position) =>
      linkedLanPorts.includes(position) && oldMark !== 0 ? mark : oldMark,
    ),
  };
};
