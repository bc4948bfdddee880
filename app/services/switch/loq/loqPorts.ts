import { loqPath } from '#/core/constants/paths/loqPath';
import { readPage, writePage } from './loqPages';

/** A port as a smart switch reports it. `port` counts from 0. In yes/no fields, 1 is yes. */
export type LoqPort = {
  port: number;
  enable: number;
  status: number;
  loop: number;
  /** Speed and duplex in one code, configured and current: see `speedCodes`. */
  dup_c: number;
  dup_r: number;
  fc_c: number;
  pFault: number;
  pStatus: number;
  pEnable: number;
  pPower: number;
  txSpeed: number;
  rxSpeed: number;
  txBytes: number;
  rxBytes: number;
  txGood: number;
  rxGood: number;
  vid: number[];
  pvid: number;
};

/** What the codes of a port's speed mean. */
export const speedCodes: Record<number, { speed: string; duplex: string }> = {
  0: { speed: 'Auto', duplex: 'Auto' },
  1: { speed: '10M', duplex: 'Half' },
  2: { speed: '10M', duplex: 'Full' },
  3: { speed: '100M', duplex: 'Half' },
  4: { speed: '100M', duplex: 'Full' },
  5: { speed: '1000M', duplex: 'Full' },
};

/** Returns 0 ("Auto") for a pair that the switch doesn't know. */
export const speedCodeOf = (speed: string, duplex: string): number =>
  Number(Object.entries(speedCodes).find(([, rate]) => rate.speed === speed && rate.duplex === duplex)?.[0] ?? 0);

export const readLoqPorts = (host: string, token: string) => readPage<LoqPort[]>(host, token, loqPath.portList);

export const readLoqUplink = (host: string, token: string) => readPage<{ port: number }>(host, token, loqPath.uplink);

type PortStat = Pick<LoqPort, 'port' | 'txSpeed' | 'rxSpeed' | 'txBytes' | 'rxBytes' | 'txGood' | 'rxGood'>;

export const loqGetPortListStat = (host: string, token: string) => readPage<PortStat[]>(host, token, loqPath.portStat);

/** `code` is one of `speedCodes`; flow control is 1 or 0. */
export const loqSetPortConfDouble = (
  host: string,
  token: string,
  ports: number[],
  enable: 1 | 0,
  code: number,
  flowControl: 1 | 0,
) => writePage(host, token, loqPath.setPort, { port: ports, enable, dup: code, fc: flowControl });

/** Watts. */
export const loqGetPoeInfo = (host: string, token: string) =>
  readPage<{ maxp: number; usedp: number }>(host, token, loqPath.poe);

/** Switches the power of a port off and on again. */
export const loqRebootPoePort = (host: string, token: string, port: number) =>
  writePage(host, token, loqPath.restartPoe, { port });

/** `port` counts from 1, as text. */
type LoqMac = { mac: string; port: string };

export const loqGetMacListAll = (host: string, token: string) => readPage<LoqMac[]>(host, token, loqPath.macs);
