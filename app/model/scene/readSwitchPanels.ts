import { commonDelay } from '#/core/helpers/time';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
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

/** Throws if the cloud has refused. */
const demandSuccess = <T extends { code?: number; msg?: string }>(reply: T): T => {
  if (reply.code !== 0) throw new Error(reply.msg || I18n.t('pageSceneConfig.initializingFail'));
  return reply;
};

const readPorts = async (
  network: NetworkRecord,
  { serialNumber: sn, productClass = '' }: DeviceRecord,
): Promise<SceneSwitch['loqPortsList']> => {
  const { data: slots } = demandSuccess(await withTenant(network, () => slotInfo(sn)));
  if (!Array.isArray(slots)) return [];
  const { code, data = [] } = await portsList(network, sn, productClass, slots[0]?.devId, slots[0]?.slotId);
  return code === 0 ? data.filter(({ status }) => status === 'ON') : [];
};

/** Makes the cloud read the ports of a switch anew. If it doesn't, it goes on showing the old ones. */
const collectPorts = async (network: NetworkRecord, sn: string): Promise<void> => {
  if (await triggerPortAndSwitch(sn, network)) await commonDelay(2000);
};

/**
 * Reads the ports of a switch. If the cloud hasn't read them yet, it is made to. Throws if there are none after that.
 */
const demandPorts = async (network: NetworkRecord, device: DeviceRecord) => {
  const ports = await readPorts(network, device);
  if (ports?.length) return ports;
  await collectPorts(network, device.serialNumber);
  const latestPorts = await readPorts(network, device);
  if (!latestPorts?.length) throw new Error(I18n.t('pageSceneConfig.initializingFail'));
  return latestPorts;
};

/** The cloud refuses this to users who may only look. They see every switch with its VLANs. */
const readVlanMode = async (network: NetworkRecord, sn: string): Promise<SwitchPanel['loqVlanMode']> => {
  if (mayWrite(network) === false) return '1';
  const mode = demandSuccess(await withTenant(network, () => getVlanMode(sn))).data;
  return !mode || mode === 'FOOL' ? '0' : '1';
};

/**
 * Reads a switch's VLANs and its ports with their VLANs. `onlyDivided`: returns undefined for a switch in plug-and-play
 * mode, which has no VLANs.
 */
const readSwitch = async (
  network: NetworkRecord,
  device: DeviceRecord,
  onlyDivided: boolean,
): Promise<SwitchPanel | undefined> => {
  const { serialNumber: sn } = device;
  const loqVlanMode = await readVlanMode(network, sn);
  const isPlugAndPlay = loqVlanMode === '0';
  if (onlyDivided && isPlugAndPlay) return undefined;
  const vlans = demandSuccess(await withTenant(network, () => getVlanList(sn))).data ?? [];
  const loqPortsList = await demandPorts(network, device);
  const panel = { ...device, loqVlanMode, loqVlanList: isPlugAndPlay ? [] : vlans, loqPortsList } as SwitchPanel;
  // In plug-and-play mode, a smart switch may still report the VLANs that its ports had before. A managed one doesn't.
  const arePortVlansValid = !isPlugAndPlay || isManaged(device);
  return withPorts(panel, (port) => {
    const vlan = (arePortVlansValid && Number(port.vlan)) || 1;
    const vlanList = arePortVlansValid && port.vlanList?.length ? vlansIn(port.vlanList) : [vlan];
    return { ...port, vlan, vlanList, portSelectStatus: FREE_PORT };
  });
};

const ALL_SWITCHES = { page: 1, perPage: 1000, workRole: 'switchLayer' };

/** Returns whether a switch is offline by now: the list that named it as online may be a few seconds old. */
const hasGoneOffline = async (network: NetworkRecord, sn: string): Promise<boolean> => {
  store.dispatch(appActions.clearCloudDeviceList());
  const { deviceList } = await getDevicesList(network, true, ALL_SWITCHES);
  return deviceList.some(({ serialNumber, onlineStatus }) => serialNumber === sn && onlineStatus === 'OFF');
};

type PanelOptions = {
  /** Without switches in plug-and-play mode, which pass on every VLAN. */
  onlyDivided?: boolean;
  /** Leaves out a switch that goes offline meanwhile. Otherwise it counts as one that can't be read. */
  mayLoseSwitches?: boolean;
};

const PARALLEL_READS = 4;

/** Returns the network's online switches, read through the cloud. Throws if one can't be read. */
export const readSwitchPanels = async (
  network: NetworkRecord,
  { onlyDivided = false, mayLoseSwitches }: PanelOptions = {},
): Promise<SwitchPanel[]> => {
  const answer = await getDevicesList(network, true, { ...ALL_SWITCHES, status: 'ON' });
  if (!answer.success) throw new Error(answer.msg);
  const switches = answer.deviceList.filter(({ onlineStatus }) => onlineStatus !== 'OFF');
  const readPanel = (device: DeviceRecord) =>
    readSwitch(network, device, onlyDivided).catch(async (error) => {
      if (mayLoseSwitches && (await hasGoneOffline(network, device.serialNumber))) return undefined;
      throw error;
    });
  const panels: SwitchPanel[] = [];
  while (switches.length) {
    const nextPanels = await Promise.all(switches.splice(0, PARALLEL_READS).map(readPanel));
    panels.push(...nextPanels.filter((panel) => panel !== undefined));
  }
  return panels;
};
