import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';
import { portsList, slotInfo } from '#/services/switch/cloud/panel';
import { getVlanList, getVlanMode } from '#/services/switch/cloud/vlans';
import { vlansIn } from '#/services/switch/vlanText';
import { triggerPortAndSwitch } from './config/readiness';
import { FREE_PORT, isManaged, type SceneSwitch, withPorts } from './config/SceneSwitch';

/** A switch that is online, with its VLANs and its front panel. */
export type SwitchPanel = DeviceRecord & SceneSwitch & { loqVlanMode: '1' | '0' };

const demand = <T extends { code?: number; msg?: string }>(reply: T): T => {
  if (reply.code !== 0) throw new Error(reply.msg || I18n.t('pageSceneConfig.initializingFail'));
  return reply;
};

const readPanel = async (
  network: NetworkRecord,
  sn: string,
  productClass: string,
): Promise<SceneSwitch['loqPortsList']> => {
  const { data: slots } = demand(await withTenant(network, () => slotInfo(sn)));
  if (!Array.isArray(slots)) return [];
  const { code, data = [] } = await portsList(network, sn, productClass, slots[0]?.devId, slots[0]?.slotId);
  return code === 0 ? data.filter(({ status }) => status === 'ON') : [];
};

/** The cloud refuses this to users who may only look. They see every switch with its VLANs. */
const readVlanMode = async (network: NetworkRecord, sn: string): Promise<SwitchPanel['loqVlanMode']> => {
  if (mayWrite(network) === false) return '1';
  const mode = demand(await withTenant(network, () => getVlanMode(sn))).data;
  return !mode || mode === 'FOOL' ? '0' : '1';
};

const readSwitch = async (
  network: NetworkRecord,
  device: DeviceRecord,
  onlyDivided: boolean,
): Promise<SwitchPanel[]> => {
  const { serialNumber: sn, productClass = '' } = device;
  const loqVlanMode = await readVlanMode(network, sn);
  if (onlyDivided && loqVlanMode === '0') return [];
  const vlans = demand(await withTenant(network, () => getVlanList(sn))).data ?? [];
  let loqPortsList = await readPanel(network, sn, productClass);
  if (!loqPortsList?.length) {
    // The cloud hasn't read the ports yet.
    if (await triggerPortAndSwitch(sn, network)) await commonDelay(2000);
    loqPortsList = await readPanel(network, sn, productClass);
  }
  if (!loqPortsList?.length) throw new Error(I18n.t('pageSceneConfig.initializingFail'));
  const record = { ...device, loqVlanMode, loqVlanList: loqVlanMode === '1' ? vlans : [], loqPortsList } as SwitchPanel;
  // In plug-and-play mode, a switch may still report the VLANs that its ports had before.
  const isDivided = loqVlanMode === '1' || isManaged(device);
  const panel = withPorts(record, (port) => {
    const vlan = (isDivided && Number(port.vlan)) || 1;
    const vlanList = isDivided && port.vlanList?.length ? vlansIn(port.vlanList) : [vlan];
    return { ...port, vlan, vlanList, portSelectStatus: FREE_PORT };
  });
  return [panel];
};

const PARALLEL_READS = 4;

/**
 * Returns the network's online switches, read through the cloud. Throws if one can't be read. `onlyDivided`: without switches in
 * plug-and-play mode, which pass on every VLAN.
 */
export const readSwitchPanels = async (network: NetworkRecord, onlyDivided = false): Promise<SwitchPanel[]> => {
  const list = await getDevicesList(network, true, { page: 1, perPage: 1000, status: 'ON', workRole: 'switchLayer' });
  if (!list.success) throw new Error(list.msg);
  const panels: SwitchPanel[] = [];
  const switches = list.deviceList.filter(({ onlineStatus }) => onlineStatus !== 'OFF');
  while (switches.length) {
    const nextDevices = switches.splice(0, PARALLEL_READS);
    panels.push(...(await Promise.all(nextDevices.map((device) => readSwitch(network, device, onlyDivided)))).flat());
  }
  return panels;
};
