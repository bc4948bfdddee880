import { queryClient } from '#/core/useRead';

type Row = { serialNumber: string };

/** A network's switches as one of its tools shows them. Some are written while others are still being read. */
export const switchRows = <R extends Row>(key: string[]) => {
  const all = () => queryClient.getQueryData<R[]>(key) ?? [];
  const find = (serialNumber: string) => all().find((row) => row.serialNumber === serialNumber);
  const put = (next: R) => {
    const isThere = find(next.serialNumber);
    const rows = isThere ? all().map((row) => (row === isThere ? next : row)) : [...all(), next];
    queryClient.setQueryData<R[]>(key, rows);
  };
  /** Reads one after another, and shows each. One that was written meanwhile stays: what was read of it is older. */
  const readAll = async <D extends Row>(devices: D[], read: (device: D) => Promise<R>, signal?: AbortSignal) => {
    for (const device of devices) {
      const before = find(device.serialNumber);
      const next = await read(device);
      if (signal?.aborted) break;
      if (find(device.serialNumber) === before) put(next);
    }
    return devices.flatMap(({ serialNumber }) => find(serialNumber) ?? []);
  };
  return { all, put, readAll };
};
