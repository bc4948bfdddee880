import { deviceCommand, type Host, type Sid } from './deviceCommand';
import { parseData } from './parseData';

export type BatchCommand = { method: string; params: { module: string; data?: unknown } };

type Batch = { noParse: boolean; params: BatchCommand[] };

export const batchRow = {
  method: 'cmdArr',
  form: 'record',
  failure: () => ({ code: -1, data: '' }),
} as const;

/**
 * Sends several commands to a device in one request. `data` is the list of their replies in the same order. Each reply
 * has its own `code` and may be JSON text.
 */
export const kestroCmdArrUrl = deviceCommand(
  (host: Host, sid: Sid, commands: BatchCommand[], noParse?: boolean, _unused?: unknown, slow?: boolean) => ({
    ...batchRow,
    host,
    sid,
    slow: slow !== false,
    params: { noParse: !!noParse, params: [...commands] } satisfies Batch,
    result: parseData,
    readsRefusal: true,
  }),
);
