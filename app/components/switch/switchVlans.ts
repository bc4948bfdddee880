import { callInTenant } from '#/services/cloud/tenants';
import { addVlanRequest, getVlanList, setVlanModeRequest, type VlanMode } from '#/services/switch/cloud/vlans';
import { loqAddVlan, loqGetVlanList, loqSetVlanMode } from '#/services/switch/loq/loqVlans';
import { switchCodes } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { fepGetVlanList } from '#/services/switch/webApi/switchReads';
import { _getVlanMode, processError, type SwitchScreenParams } from './switchPage';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>;

export type SwitchVlans = { mode?: VlanMode | 'onlyRead'; vlans: number[] };

/** Whether a switch's VLANs are managed, and which it has. */
export const readVlans = async (device: Switch): Promise<SwitchVlans> => {
  const { network, item, fromNimbo, isLoq } = device;
  const { serialNumber, ip = '', kestroUserToken: login = '' } = item;
  const mode = isLoq ? await _getVlanMode(device) : 'MANAGE';
  if (mode !== 'MANAGE') return { mode, vlans: [] };
  const { code, msg, data } = await (fromNimbo
    ? callInTenant(network, () => getVlanList(serialNumber))
    : isLoq
      ? loqGetVlanList(ip, login)
      : fepGetVlanList(ip, login));
  if (code === switchCodes.unreachable) void processError(network);
  if (code !== 0) throw new Error(msg);
  return { mode, vlans: (data ?? []).map(({ vlanId }) => Number(vlanId)) };
};

const answered = ({ code, msg }: { code?: number; msg?: string }) => ({ success: code === 0, code, msg });

export const addVlan = async ({ network, item, fromNimbo, isLoq }: Switch, vlan: string) => {
  const { serialNumber, ip = '', kestroUserToken: login = '' } = item;
  if (fromNimbo) return answered(await callInTenant(network, () => addVlanRequest(serialNumber, vlan)));
  return answered(
    await (isLoq ? loqAddVlan(ip, login, vlan) : kestroGetPortCommon(ip, login, 'devConfig.add', 'vlan', { v: vlan })),
  );
};

/** Has a smart switch manage its VLANs, or makes it plug and play. On site the answer to the latter gets lost. */
export const setVlanMode = async ({ network, item, fromNimbo }: Switch, vlanMode: VlanMode) => {
  const { serialNumber: sn, ip = '', kestroUserToken: login = '' } = item;
  if (!fromNimbo) return answered(await loqSetVlanMode(ip, login, vlanMode === 'MANAGE' ? '1' : '0'));
  return answered(await callInTenant(network, () => setVlanModeRequest({ sn, vlanMode })));
};
