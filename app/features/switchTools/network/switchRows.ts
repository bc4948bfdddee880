import { queryClient } from '#/core/useRead';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { forEachSwitch } from './listedSwitch';

type Row = { serialNumber: string };

/**
 * Returns functions that read and change a stored list with one row for each switch of a network. `key`: the key under
 * which `useRead` stores it. Rows may be changed (`put`) while others are still being read (`readAll`).
 */
export const switchRows = <R extends Row>(key: string[]) => {
  const all = () => queryClient.getQueryData<R[]>(key) ?? [];
  const find = (serialNumber: string) => all().find((row) => row.serialNumber === serialNumber);
  const put = (newRow: R) => {
    const oldRow = find(newRow.serialNumber);
    const rows = oldRow ? all().map((row) => (row === oldRow ? newRow : row)) : [...all(), newRow];
    queryClient.setQueryData<R[]>(key, rows);
  };
  /**
   * Reads the rows of these switches, and shows each as soon as it is read. A row that was changed meanwhile stays:
   * what was read is older. Returns all rows, in the order of `devices`. Stops if `signal` is aborted.
   */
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
