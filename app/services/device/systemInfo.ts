import { deviceCommand, type Sid } from './deviceCommand';

/** What a device says of itself; more fields than these. */
export type SystemInfo = {
  /** The device kind in upper case, such as "VUX" or "KIV"; empty when the device names none. */
  productType: string;
  product_class?: string;
  serial_num?: string;
  sys_mac?: string;
  software_version?: string;
  hardware_version?: string;
  forwardMode?: string;
  vuEnable?: string;
  switchSlot?: {
    slot: string;
    product_class: string;
    hardware_version: string;
    software_version: string;
    serial_num: string;
  }[];
};

const sysinfoRow = {
  method: 'devSta.get',
  module: 'sysinfo',
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
  needsData: true,
  result: (data: SystemInfo): SystemInfo => ({
    ...data,
    productType: typeof data.productType === 'string' ? data.productType.toUpperCase() : '',
  }),
} as const;

export const kestroSysinfoUrl = deviceCommand(sysinfoRow);

export const kestroSysinfo = deviceCommand((sid: Sid, atSecondAddress?: boolean, slow?: boolean) => ({
  ...sysinfoRow,
  sid,
  atSecondAddress,
  slow,
}));
