import type { ModuleFields } from './deviceCommand';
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
