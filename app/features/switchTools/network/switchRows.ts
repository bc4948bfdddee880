import { queryClient } from '#/core/useRead';
import { forEachSwitch, type Site } from './listedSwitch';

type Row = { serialNumber: string };

/** The rows of a tool for a network's switches. Some are written while others are still being read. */
export const switchRows = <R extends Row>(key: string[]) => {
  const all = () => queryClient.getQueryData<R[]>(key) ?? [];
  const find = (serialNumber: string) => all().find((row) => row.serialNumber === serialNumber);
  const put = (next: R) => {
    const isThere = find(next.serialNumber);
    const rows = isThere ? all().map((row) => (row === isThere ? next : row)) : [...all(), next];
    queryClient.setQueryData<R[]>(key, rows);
  };
  /** Shows each switch as soon as it is read, unless it was written meanwhile: what was read is older then. */
  const readAll = async <D extends Row>(
    target: Site,
    devices: D[],
    read: (device: D) => Promise<R>,
    signal?: AbortSignal,
  ) => {
    const inOrder = () => devices.flatMap(({ serialNumber }) => find(serialNumber) ?? []);
    await forEachSwitch(target, devices, async (device) => {
      if (signal?.aborted) return;
      const before = find(device.serialNumber);
      const next = await read(device);
      if (signal?.aborted || find(device.serialNumber) !== before) return;
      put(next);
      queryClient.setQueryData<R[]>(key, inOrder());
    });
    return inOrder();
  };
  return { all, put, readAll };
};
