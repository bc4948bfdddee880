import { I18n } from '#/core/text/I18n';
import { DeviceError } from './DeviceError';
import { deviceCommand, type Host, type Sid } from './deviceCommand';
import type { Stamps } from './stamp';

/** Smart bandwidth control. Bands are whole numbers as text, one entry for each WAN line. */
export type FlowControl = Partial<Stamps> & {
  tcSwitch?: 'on' | 'off';
  p2pSwtich?: 'on' | 'off';
  /** `ifname`: the line's bridge, such as "br-wan". */
  list?: { ifname: string; downloadBand: string; uploadBand: string }[];
  [field: string]: unknown;
};

export const kestroGetFlowCtrl = deviceCommand({
  timeout: 5000,
  method: 'devConfig.get',
  module: 'flowctrl',
  form: 'guarded',
  expired: 'utils.notGetDevData',
  fallback: 'utils.invalidThisOperateNowTip4',
  result: (document: FlowControl | undefined, reply) => {
    if (!document) throw new Error('no data');
    if (!document.list) throw new DeviceError(reply.error || I18n.t('utils.deviceRefused'), 0);
    return document;
  },
});

/** The settings as they are at work. */
export const kestroGetWanFlowCtrl = deviceCommand({ method: 'devSta.get', module: 'flowctrl', form: 'record' });

export const kestroSetWanFlowCtrl = deviceCommand((host: Host, sid: Sid, document: FlowControl, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devConfig.set',
  module: 'flowctrl',
  data: document,
  form: 'record',
}));
