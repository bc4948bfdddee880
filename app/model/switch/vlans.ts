import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { isConfirmed } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { mayOnlyLook } from '#/model/share/isShared';
import {
  addVlanRequest,
  getVlanList,
  getVlanMode,
  setVlanModeRequest,
  type VlanMode,
} from '#/services/switch/cloud/vlans';
import { loqAddVlan, loqGetVlanList, loqGetVlanMode, loqSetVlanMode } from '#/services/switch/loq/loqVlans';
import { type ServiceResult, switchCodes, type VlanEntry } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { fepGetVlanList } from '#/services/switch/webApi/switchReads';
import { askSwitch } from './askSwitch';
import { atSwitch, changeAtSwitch } from './atSwitch';
import type { SwitchTarget } from './SwitchTarget';

/** `forbid`: the switch needs this VLAN. */
export type Vlan = VlanEntry & { forbid?: boolean };

/** "onlyRead": the cloud lets this user only look. */
export type VlanManagement = VlanMode | 'onlyRead';

/** Whether the switch manages VLANs, and the user may change them. */
export const readVlanMode = async (device: SwitchTarget): Promise<VlanManagement> => {
  const { network, item, fromNimbo, isLoq } = device;
  if (!isLoq) return fromNimbo && (await mayOnlyLook(network)) ? 'onlyRead' : 'MANAGE';
  if (!fromNimbo)
    return (await ensureSuccess(askSwitch(device, loqGetVlanMode))).data?.mode === '1' ? 'MANAGE' : 'FOOL';
  try {
    const { data } = await atCloud(network, () => getVlanMode(item.serialNumber));
    if (data) return data;
  } catch (error) {
    if (error instanceof Refused && error.code === switchCodes.readOnly) return 'onlyRead';
    throw error;
  }
  throw new Error(I18n.t('devDetail.vlanModeUnread'));
};

/** The switch's VLANs, with the ports that carry them. */
export const readVlanEntries = async (device: SwitchTarget): Promise<Vlan[]> => {
  const readOnSite = (ip: string, login: string): Promise<Pick<ServiceResult<Vlan[]>, 'code' | 'data'>> =>
    device.isLoq ? loqGetVlanList(ip, login) : fepGetVlanList(ip, login);
  return (await atSwitch(device, () => getVlanList(device.item.serialNumber), readOnSite)).data ?? [];
};

export type SwitchVlans = { mode: VlanManagement; entries: Vlan[]; vlans: number[] };

/** A plug-and-play switch has no VLANs. */
export const readSwitchVlans = async (device: SwitchTarget): Promise<SwitchVlans> => {
  const mode = await readVlanMode(device);
  const entries = mode === 'FOOL' ? [] : await readVlanEntries(device);
  return { mode, entries, vlans: entries.map(({ vlanId }) => Number(vlanId)) };
};

/** Gives the switch a VLAN, unless it has it by now. */
export const addVlan = (device: SwitchTarget, vlan: number): Promise<void> => {
  const add = (ip: string, login: string): Promise<Pick<ServiceResult, 'code'>> =>
    device.isLoq
      ? loqAddVlan(ip, login, vlan)
      : kestroGetPortCommon(ip, login, 'devConfig.add', 'vlan', { v: `${vlan}` });
  return changeAtSwitch(
    device,
    () => addVlanRequest(device.item.serialNumber, vlan),
    add,
    async () => (await readVlanEntries(device)).some(({ vlanId }) => Number(vlanId) === vlan),
  );
};

/**
 * Makes a smart switch manage its VLANs, or makes it plug and play. Returns whether that is confirmed: on site the
 * switch may get another address by this, where its page finds it.
 */
export const setVlanMode = async (device: SwitchTarget, vlanMode: VlanMode): Promise<boolean> => {
  const { network, item, fromNimbo } = device;
  const set = (ip: string, login: string) => loqSetVlanMode(ip, login, vlanMode === 'MANAGE' ? '1' : '0');
  if (!fromNimbo) return isConfirmed(ensureSuccess(askSwitch(device, set)));
  const isSet = async () => (await readVlanMode(device)) === vlanMode;
  await changeAtCloud(network, () => setVlanModeRequest({ sn: item.serialNumber, vlanMode }), isSet);
  return true;
};

const MAX_VLANS = { smart: 16, managed: 4094 };

/** Returns why the switch can't have another VLAN, or '' if it can. */
export const faultOfCount = ({ length }: number[], isFep: boolean): string => {
  const vlanLenEn = isFep ? MAX_VLANS.managed : MAX_VLANS.smart;
  return length >= vlanLenEn ? I18n.t('switch.vlanNumLimit', { vlanLenEn }) : '';
};

export const faultOfVlan = (text: string): string =>
  /^[1-9]\d{0,3}$/.test(text) && Number(text) <= 4094 ? '' : I18n.t('switch.vlanIdRule');

/** Returns what is wrong with a new VLAN, or ''. `vlans`: those that the switch has. */
export const faultOfNewVlan = (text: string, vlans: number[], isFep: boolean): string =>
  faultOfVlan(text) || (vlans.includes(Number(text)) ? I18n.t('switch.vlanExist') : faultOfCount(vlans, isFep));
