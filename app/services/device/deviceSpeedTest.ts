import { as, deviceCommand, type Sid } from './deviceCommand';

/**
 * Makes the device measure the speed of one of its Internet lines ("wan", "wan1"). It uses its own test servers if no
 * address is given.
 */
export const kestroStartSpeedTest = deviceCommand(
  (sid: Sid, intf: string, firstUrl?: string, secondUrl?: string, atSecondAddress?: boolean, slow?: boolean) => {
    const url = [firstUrl, secondUrl].filter(Boolean);
    return {
      sid,
      atSecondAddress,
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

export const kestroGetSpeedTestResult = deviceCommand((sid: Sid, atSecondAddress?: boolean, slow?: boolean) => ({
  sid,
  atSecondAddress,
  slow,
  method: 'devSta.get',
  module: 'speedtest',
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
  result: as<DeviceSpeed>,
}));
