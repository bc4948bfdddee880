import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import type { VirtualDevice } from '#/services/cloud/topology';
import { portsList, slotInfo } from '#/services/switch/cloud/panel';
import type { SwitchSlot } from '#/services/switch/SwitchPort';
import { vlansIn } from '#/services/switch/vlanText';
import { checkLoqSta } from '../config/portMarks';
import { FREE_PORT, markOf, portsOf, type ScenePort, type SceneSwitch, withPorts } from '../config/SceneSwitch';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { IPTV_NAME } from '../config/sceneDefaults';
import { readSwitchPanels, type SwitchPanel } from '../readSwitchPanels';
import { readVlanPools } from './asking';
import { newIptv } from './getSmartSceneIptvInfo';
import { getSmartSceneLineNetList } from './getSmartSceneLineNetList';

type PanelResult = { code: number; msg: string; loqPortsList?: SceneSwitch['loqPortsList'] };

/** The front panel of a switch, with the VLANs of each port as numbers. */
export const getSwDevPanel = async (
  { serialNumber, productClass }: DeviceRecord,
  network: NetworkRecord,
): Promise<PanelResult> => {
  const slots = await callInTenant(network, () => slotInfo(serialNumber));
  if (!slots.success || !slots.data) return { code: -1003, msg: slots.msg };
  const [first] = slots.data;
  const panel = await portsList(network, serialNumber, productClass, first?.devId, first?.slotId);
  if (panel.code !== 0) return { code: -1004, msg: panel.msg };
  const panels = (panel.data ?? []).map((slot: SwitchSlot) => ({ ...slot, data: slot.data ?? [] }));
  if (!panels.length) return { code: -1005, msg: I18n.t('utils.getPanelInfoFail') };
  const { loqPortsList } = withPorts({ serialNumber, loqPortsList: panels }, (port) => {
    if (!port.portName) return port;
    const vlan = Number(port.vlan) || 1;
    return { ...port, vlan, vlanList: port.vlanList?.length ? vlansIn(port.vlanList) : [vlan] };
  });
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
  const panels = await readSwitchPanels(network, onlyDivided);
  const switches = await checkLoqSta(panels, network);
  if (switches.length < panels.length) throw new Error(I18n.t('utils.getPanelInfoFail'));
  return switches;
};

/**
 * Returns the network's online switches, and which business has which of their ports. `wired`: the wired
 * businesses, if they are known.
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
    const takers = new Map(businesses.filter(({ isOpen }) => isOpen).map((item) => [Number(item.vlan), markOf(item)]));
    if (television) takers.set(Number(television.vlanId), markOf(newIptv()));
    const loqDevList = switches.map((panel) =>
      withPorts(
        panel,
        (port): ScenePort => ({ ...port, portSelectStatus: takers.get(Number(port.vlan)) ?? FREE_PORT }),
      ),
    );
    const whole = (item: SceneBusinessItem): SceneBusinessItem => ({
      ...item,
      devSelected: item.devSelected.map((device) => ({
        ...device,
        ...loqDevList.find(({ serialNumber }) => serialNumber === device.serialNumber),
      })),
    });
    return { code: 0, msg: '', loqDevList, lineNetList: businesses.map(whole) };
  } catch (error) {
    return { code: -1, msg: failed(error).msg, loqDevList: [], lineNetList: wired ?? [] };
  }
};

const isGateway = (productType?: string) => productType === 'VUX' || productType === 'ZOQ';

/** Gives an item the ports to which unmanaged devices are connected. */
export const markVirtualLinkedStatus = <S extends SceneSwitch>(
  switches: S[] = [],
  vuPortSelected: number[] = [],
  devices: VirtualDevice[] = [],
  keyId: number,
): { swDevList: S[]; vuPorts: number[] } => {
  const mark = markOf({ keyId });
  const atGateway = new Set(
    devices.filter((device) => isGateway(device.parentProductType)).map(({ parentPortId }) => Number(parentPortId) - 1),
  );
  const hangsOn = (item: S, order: number) =>
    devices.some(({ parentSn, parentPortId }) => parentSn === item.serialNumber && Number(parentPortId) === order);
  return {
    swDevList: switches.map((item) =>
      portsOf(item).some(({ order }) => hangsOn(item, order))
        ? withPorts(item, (port): ScenePort => (hangsOn(item, port.order) ? { ...port, portSelectStatus: mark } : port))
        : item,
    ),
    vuPorts: vuPortSelected.map((before, i) => (atGateway.has(i) && before !== 0 ? mark : before)),
  };
};
