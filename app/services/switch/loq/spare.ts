import { Constant } from '#/core/constants/Constant';
import { loqPath } from '#/core/constants/paths/loqPath';
import { I18n } from '#/core/text/I18n';
import { type LoqReply, readPage, writePage } from './loqPages';
import { type LoqPort, loqGetPortListStat } from './loqPorts';

// Nobody uses these today.

type PortStat = Pick<LoqPort, 'port' | 'txSpeed' | 'rxSpeed' | 'txBytes' | 'rxBytes' | 'txGood' | 'rxGood'>;

/** `order`: the port's number from 1. */
export const loqGetportStat = async (host: string, token: string, order: number): Promise<LoqReply<PortStat>> => {
  const { code, msg, data } = await loqGetPortListStat(host, token);
  if (code !== 0) return { code, msg };
  const stat = data?.find(({ port }) => Number(port) === order - 1);
  return stat ? { code, msg, data: stat } : { code: 1, msg: I18n.t('utils.getPortInfoFail') };
};

type LoqMac = { mac: string; port: string };

/** The entries that hold a MAC address, or the beginning of one. */
export const loqGetMacList = async (host: string, token: string, mac: string): Promise<LoqReply<LoqMac[]>> => {
  const { code, msg, data } = await readPage<LoqMac[]>(host, token, `${loqPath.macs}?mac=${encodeURIComponent(mac)}`);
  return { code, msg, data: data ?? [] };
};

/** The maker's own devices behind the switch. */
export const loqGetMacListByTolvarOui = async (host: string, token: string): Promise<LoqMac[]> => {
  const entries: LoqMac[] = [];
  for (const oui of Constant.TOLVAROUI) {
    const { code, data = [] } = await loqGetMacList(host, token, oui);
    if (code === 0) entries.push(...data);
  }
  return entries;
};

type LoqCable = { port: number; result: string | number };

export const getPortCable = (host: string, token: string, port: number) =>
  readPage<LoqCable[]>(host, token, `${loqPath.cable}?portid=${port}`);

export const loqDelMultVlan = (host: string, token: string, vlanid: (number | string)[]) =>
  writePage(host, token, `${loqPath.setVlan}?cmd=vlan_entry_del`, { vlanid });
