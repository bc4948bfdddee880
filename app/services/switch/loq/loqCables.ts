import { loqPath } from '#/core/constants/paths/loqPath';
import { readPage, writePage } from './loqPages';

/** `result` is a `status` for `cableStatus`. `port` counts from 0. */
type LoqCable = { port: number; result: string | number };

/** Starts the test of one port, or of all. */
export const setCable = (host: string, token: string, portid?: number) =>
  writePage(host, token, loqPath.home, { cmd: 'check_all_cable', ...(portid !== undefined && { portid }) }, 16000);

export const getPortCableAll = (host: string, token: string) => readPage<LoqCable[]>(host, token, loqPath.allCables);
