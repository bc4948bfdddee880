import { textOf } from './DeviceError';
import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import { type Stamps, stamp } from './stamp';

export type TimedReboot = Partial<Stamps> & { enable?: '1' | '0'; time?: string };

const row = { module: 'timeReboot', form: 'record', failure: (error: unknown) => ({ msg: textOf(error) }) } as const;

export const kestroGetTimedRebootConfig = deviceCommand({
  ...row,
  method: 'acConfig.get',
  needsData: true,
  result: as<TimedReboot>,
});

const write = deviceCommand((host: Host, sid: Sid, data: TimedReboot, slow?: boolean) => ({
  ...row,
  host,
  sid,
  slow,
  method: 'acConfig.set',
  data,
}));

/** `time` is sent to the device unchanged. */
export const kestroSetTimedRebootConfig = async (
  host: Host,
  sid: Sid,
  time: string,
  enable: boolean,
  slow?: boolean,
): Promise<{ success: boolean; msg: string; isSessionOver?: true }> => {
  const { success, msg, data, isSessionOver } = await kestroGetTimedRebootConfig(host, sid, true);
  if (!success) return { success, msg, isSessionOver };
  return write(host, sid, { ...stamp({ ...data }), time, enable: enable ? '1' : '0' }, slow);
};
