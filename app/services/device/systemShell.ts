import type { DeviceResult } from './deviceCommand';

/**
 * A command line for the devices of these serial numbers; with an empty list the asked device runs it itself. Values
 * enter the line through `shellValue` only.
 */
export const shellLine = (sn: (string | null)[], line: () => string) =>
  ({ method: 'devSta.set', module: 'systemShell', async: 'true', data: () => ({ sn, cmd: line() }) }) as const;

/** `result`: what the device gave back. */
export type ShellResult<T = string> = { success: boolean; msg: string; result?: T };

export const shellResult =
  <A extends unknown[], T = string>(command: (...args: A) => Promise<DeviceResult<T>>) =>
  async (...args: A): Promise<ShellResult<T>> => {
    const { success, msg, data } = await command(...args);
    return { success, msg, result: data };
  };
