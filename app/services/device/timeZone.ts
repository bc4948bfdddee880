import { toNumberedFailure } from './DeviceError';
import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import { type Stamps, stamp } from './stamp';

/** `timezone`: "GMT+08:00"; `zonename`: "Asia/Shanghai". */
type TimeZone = Partial<Stamps> & { networkId?: string; timezone?: string; zonename?: string };

const row = { module: 'timezone', form: 'record' } as const;

export const kestroGetTimeZone = deviceCommand({
  ...row,
  method: 'acConfig.get',
  failure: toNumberedFailure,
  result: as<TimeZone | undefined>,
});

const write = deviceCommand((host: Host, sid: Sid, data: TimeZone) => ({
  ...row,
  host,
  sid,
  method: 'acConfig.set',
  data,
}));

/**
 * Sets the time zone. If the present settings can't be read, writes nothing and returns no `code`. `isRefused`: the
 * device refused to tell them.
 */
export const kestroSetTimeZone = async (
  host: Host,
  sid: Sid,
  time: number,
  networkId: string,
  timezone: string,
  zonename: string,
): Promise<{ success: boolean; msg: string; code?: number; isUnanswered?: true; isRefused?: true }> => {
  const { success, msg, data, isUnanswered } = await kestroGetTimeZone(host, sid);
  const isRefused = !success && !isUnanswered;
  if (!success || !data) return { success: false, msg, ...(isRefused && { isRefused }) };
  return write(host, sid, { ...stamp({ ...data }, time), networkId, timezone, zonename });
};
