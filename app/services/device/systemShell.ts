/**
 * A command line for the devices of these serial numbers; with an empty list the asked device runs it itself. Values
 * enter the line through `shellValue` only.
 */
export const shellLine = (sn: (string | null)[], line: () => string) =>
  ({ method: 'devSta.set', module: 'systemShell', async: 'true', data: () => ({ sn, cmd: line() }) }) as const;
