import { loqPath } from '#/core/constants/paths/loqPath';
import { readPage, writePage } from './loqPages';

/** The ports from which DHCP servers may answer, counted from 0. */
export const getDhcpPorts = (host: string, token: string) => readPage<number[]>(host, token, loqPath.snoopingPorts);

export const restDhcpPorts = (host: string, token: string, portid: number[]) =>
  writePage(host, token, loqPath.setSnooping, { cmd: 'set_ports', portid }, 16000);

export const getDhcpEnable = (host: string, token: string) =>
  readPage<{ enable: 0 | 1 }>(host, token, loqPath.snooping);

export const restDhcpEnable = (host: string, token: string, enable: 0 | 1) =>
  writePage(host, token, loqPath.setSnooping, { cmd: 'set_state', enable }, 16000);
