import { deviceCommand, type Host, type Sid } from './deviceCommand';

type BatchCommand = { method: string; params: { module: string; data?: unknown } };

const batchRow = {
  method: 'cmdArr',
  form: 'record',
  failure: () => ({ code: -1, data: '' }),
} as const;

/**
 * Several commands in one exchange with a device at a default address. `data` is the list of their replies in the same
 * order; each may be JSON text, and each carries its own `code`.
 */
export const kestroCmdArr = deviceCommand((sid: Sid, commands: BatchCommand[], second?: boolean, slow?: boolean) => ({
  ...batchRow,
  sid,
  second,
  slow: slow !== false,
  params: { params: [...commands] },
  needsData: true,
}));

/** The same at a host, where a list that comes as JSON text is read. */
export const kestroCmdArrUrl = deviceCommand(
  (host: Host, sid: Sid, commands: BatchCommand[], noParse?: boolean, _unused?: unknown, slow?: boolean) => ({
    ...batchRow,
    host,
    sid,
    slow: slow !== false,
    params: { noParse: !!noParse, params: [...commands] },
    result: (data: unknown) => (data && typeof data === 'string' ? JSON.parse(data) : data),
  }),
);
