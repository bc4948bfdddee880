import type { DeviceResult, ModuleFields } from './deviceCommand';

/**
 * A command line for the devices with these serial numbers. With an empty list, the device that gets it runs it itself.
 * Write values into the line only with `shellValue`.
 */
export const shellLine = (sn: (string | null)[], line: () => string) =>
  ({
    method: 'devSta.set',
    module: 'systemShell',
    async: 'true',
    data: (): ModuleFields => ({ sn, cmd: line() }),
  }) as const;

/** Changes a command of the form `record`: what the device prints or finds is its reply's `result`, not `data`. */
export const asShell =
  <A extends unknown[], T>(run: (...args: A) => Promise<DeviceResult<T>>) =>
  async (...args: A) => {
    const { data: result, ...reply } = await run(...args);
    return { ...reply, result };
  };
