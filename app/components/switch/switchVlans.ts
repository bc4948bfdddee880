import { I18n } from '#/core/text/I18n';
import { callInTenant } from '#/services/cloud/tenants';
import { addVlanRequest, getVlanList, setVlanModeRequest, type VlanMode } from '#/services/switch/cloud/vlans';
import { loqAddVlan, loqGetVlanList, loqSetVlanMode } from '#/services/switch/loq/loqVlans';
import { switchCodes } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { fepGetVlanList } from '#/services/switch/webApi/switchReads';
import { askSwitch } from './askSwitch';
import { _getVlanMode, processError, type SwitchScreenParams } from './switchPage';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>;

export type SwitchVlans = { mode: VlanMode | 'onlyRead'; vlans: number[] };

/** Whether a switch's VLANs are managed, and which it has. */
export const readVlans = async (device: Switch): Promise<SwitchVlans> => {
  const { network, item, fromNimbo, isLoq } = device;
  const mode = isLoq ? await _getVlanMode(device) : 'MANAGE';
  if (!mode) throw new Error(I18n.t('devDetail.vlanModeUnread'));
  if (mode !== 'MANAGE') return { mode, vlans: [] };
  const { code, msg, data } = await (fromNimbo
    ? callInTenant(network, () => getVlanList(item.serialNumber))
    : askSwitch(device, isLoq ? loqGetVlanList : fepGetVlanList));
  if (code === switchCodes.unreachable) void processError(network);
  if (code !== 0) throw new Error(msg);
  return { mode, vlans: (data ?? []).map(({ vlanId }) => Number(vlanId)) };
};

const answered = ({ code, msg }: { code?: number; msg?: string }) => ({ success: code === 0, code, msg });

export const addVlan = async ({ network, item, fromNimbo, isLoq }: Switch, vlan: string) => {
  if (fromNimbo) return answered(await callInTenant(network, () => addVlanRequest(item.serialNumber, vlan)));
  const add = (ip: string, login: string): Promise<{ code: number; msg?: string }> =>
    isLoq ? loqAddVlan(ip, login, vlan) : kestroGetPortCommon(ip, login, 'devConfig.add', 'vlan', { v: vlan });
  return answered(await askSwitch({ network, item }, add));
};

/** Has a smart switch manage its VLANs, or makes it plug and play. On site the answer to the latter gets lost. */
export const setVlanMode = async ({ network, item, fromNimbo }: Switch, vlanMode: VlanMode) => {
  const mode = vlanMode === 'MANAGE' ? '1' : '0';
  return answered(
    await (fromNimbo
      ? callInTenant(network, () => setVlanModeRequest({ sn: item.serialNumber, vlanMode }))
      : askSwitch({ network, item }, (ip, login) => loqSetVlanMode(ip, login, mode))),
  );
};
