import { I18n } from '#/core/text/I18n';
import type { DeviceReply } from '#/services/device/transport';
import { DeviceError, reworded } from './DeviceError';
import { type DeviceData, type DeviceRow, deviceCommand } from './deviceCommand';

type Row = Pick<DeviceRow<'record', DeviceData>, 'host' | 'sid' | 'module' | 'data' | 'timeout'> & {
  method: DeviceRow<'record', DeviceData>['method'];
  /** Texts: when no proper answer came, when the session has ended, and when the answer holds no data (else allowed). */
  fallback: string;
  expired?: string;
  empty?: string;
};

const send = deviceCommand((row: Row) => {
  const { fallback, expired: _expired, empty: _empty, ...command } = row;
  const failure = (error: unknown) => {
    throw reworded(I18n.t(fallback), error);
  };
  return { ...command, form: 'record', failure };
});

const judge = ({ expired = 'utils.kestroLoginExpireTip', empty }: Row, reply: DeviceReply<DeviceData>) => {
  const { data } = reply;
  const code = reply.code || data?.code || 0;
  if (code === 2) throw new DeviceError(I18n.t(expired), 401);
  if (empty && !data) throw new DeviceError(I18n.t(empty), code);
  if (data?.err) throw new DeviceError(`${data.err}`, code);
  return code === 0;
};

/**
 * An operation that gives undefined when the device refuses without a word, which is no success. It fails in the cases
 * that have a text, and with the device's own words when it has any (`err`).
 */
export const tolerantRead =
  <A extends unknown[], T = DeviceData>(row: (...args: A) => Row) =>
  async (...args: A): Promise<T | undefined> => {
    const made = row(...args);
    const reply = await send(made);
    return judge(made, reply) ? reply.data : undefined;
  };

/** The same for a change, which gives the whole reply. */
export const tolerantChange =
  <A extends unknown[]>(row: (...args: A) => Row) =>
  async (...args: A): Promise<DeviceReply<DeviceData> | undefined> => {
    const made = row(...args);
    const reply = await send(made);
    return judge(made, reply) ? reply : undefined;
  };
