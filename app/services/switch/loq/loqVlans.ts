import { Constant } from '#/core/constants/Constant';
import { loqPath } from '#/core/constants/paths/loqPath';
import { I18n } from '#/core/text/I18n';
import { failureOf, switchCodes, type VlanEntry } from '#/services/switch/SwitchPort';
import { type LoqReply, readPage, writePage } from './loqPages';

/** The VLANs with the ports that carry them. */
export const loqGetVlanList = async (host: string, token: string): Promise<LoqReply<VlanEntry[]>> => {
  const vlans = await readPage<{ vid: number }[]>(host, token, loqPath.vlanList);
  if (vlans.code !== 0) return failureOf(vlans);
  const ports = await readPage<{ port: number; vid: number[] }[]>(host, token, loqPath.portVlan);
  if (ports.code !== 0) return failureOf(ports);
  const namesOfMembers = (vlan: number) => {
    const members = (ports.data ?? []).filter(({ vid }) => vid.some((id) => Number(id) === vlan));
    return members.map(({ port }) => `Port ${Number(port) + 1}`).join(',');
  };
  const data = (vlans.data ?? []).map(({ vid }) => ({ vlanId: vid, ports: namesOfMembers(Number(vid)) }));
  return { code: 0, msg: '', data };
};

export const loqAddVlan = async (host: string, token: string, vlanid: number | string): Promise<LoqReply> => {
  const reply = await writePage(host, token, `${loqPath.setVlan}?cmd=vlan_entry_add`, { vlanid });
  if (reply.code === switchCodes.vlanExists) return { ...reply, msg: I18n.t('switch.vlanExist') };
  return reply.code !== 0 && Constant.isIntlVersion() ? { ...reply, msg: I18n.t('switch.failedAddVlan') } : reply;
};

export const loqDelVlan = (host: string, token: string, vlanid: number | string) =>
  writePage(host, token, `${loqPath.setVlan}?cmd=vlan_entry_del`, { vlanid });

/** Sets the native VLAN of ports, counted from 0, and the VLANs that they let through. */
export const loqAddPortsToVlan = (
  host: string,
  token: string,
  native: number | string,
  ports: number[],
  permitted: (number | string)[] = [],
) =>
  writePage(host, token, `${loqPath.setVlan}?cmd=vlan_setting_add`, {
    port: ports,
    native,
    permit: permitted.length ? permitted : [native],
  });

/** "1": VLANs are managed; any other: plug and play. */
export const loqGetVlanMode = (host: string, token: string) =>
  readPage<{ mode: string }>(host, token, loqPath.vlanMode);

/** For plug and play ("0"), sends no mode. The switch's address may change with the mode. */
export const loqSetVlanMode = (host: string, token: string, mode: '1' | '0') =>
  writePage(host, token, loqPath.setVlanMode, mode === '0' ? {} : { mode }, 5000);
