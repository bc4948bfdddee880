import { queryClient } from '#/core/useRead';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { forEachSwitch } from './listedSwitch';

type Row = { serialNumber: string };

/**
 * Gives access to the stored rows of a tool, one for each switch of a network. `key`: that of the tool's read. Some rows are
 * written while others are still being read.
 */
export const switchRows = <R extends Row>(key: string[]) => {
  const all = () => queryClient.getQueryData<R[]>(key) ?? [];
  const find = (serialNumber: string) => all().find((row) => row.serialNumber === serialNumber);
  const put = (newRow: R) => {
    const oldRow = find(newRow.serialNumber);
    const rows = oldRow ? all().map((row) => (row === oldRow ? newRow : row)) : [...all(), newRow];
    queryClient.setQueryData<R[]>(key, rows);
  };
  /** Shows each switch as soon as it is read, unless it was written meanwhile: what was read is older then. */
  const readAll = async <D extends Row>(
    target: NetworkTarget,
    devices: D[],
    read: (device: D) => Promise<R>,
    signal?: AbortSignal,
  ) => {
    const rowsInOrder = () => devices.flatMap(({ serialNumber }) => find(serialNumber) ?? []);
    await forEachSwitch(target, devices, async (device) => {
      if (signal?.aborted) return;
      const oldRow = find(device.serialNumber);
      const newRow = await read(device);
      const wasWritten = find(device.serialNumber) !== oldRow;
      if (signal?.aborted || wasWritten) return;
      put(newRow);
      queryClient.setQueryData<R[]>(key, rowsInOrder());
    });
    return rowsInOrder();
  };
  return { all, put, readAll };
};
