import { as, deviceCommand, type Sid } from './deviceCommand';

/** Tells the device to measure one of its WAN lines ("wan", "wan1"), with its own test servers if no address is given. */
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

/** The rates so far, in Mbps. The status "download" or "upload" says what is being measured. */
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
