import { as, deviceCommand, type Sid } from './deviceCommand';

/** Has the device measure one of its WAN lines ("wan", "wan1"), against its own test servers when none is given. */
export const kestroStartSpeedTest = deviceCommand(
  (sid: Sid, intf: string, firstUrl?: string, secondUrl?: string, second?: boolean, slow?: boolean) => {
    const url = [firstUrl, secondUrl].filter(Boolean);
    return {
      sid,
      second,
      slow,
      method: 'devSta.set',
      module: 'speedtest',
      data: url.length ? { intf, url } : { intf },
      form: 'guarded',
      expired: 'utils.pleaseLoginAgain',
      result: () => true,
    };
  },
);

/** Rates are Mbps so far; "download" and "upload" say what is being measured. */
export type DeviceSpeed = { status: 'download' | 'upload' | 'finish' | 'error'; download: string; upload: string };

export const kestroGetSpeedTestResult = deviceCommand((sid: Sid, second?: boolean, slow?: boolean) => ({
  sid,
  second,
  slow,
  method: 'devSta.get',
  module: 'speedtest',
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
  result: as<DeviceSpeed>,
}));
