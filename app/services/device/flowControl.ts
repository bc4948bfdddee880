import { I18n } from '#/core/text/I18n';
import { DeviceError } from './DeviceError';
import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import type { Stamps } from './stamp';

/** Smart bandwidth control. */
export type FlowControl = Partial<Stamps> & {
  tcSwitch?: 'on' | 'off';
  p2pSwtich?: 'on' | 'off';
  /**
   * One entry for each WAN line. `ifname`: the line's bridge, such as "br-wan". The bands are whole numbers as text.
   */
  list?: { ifname: string; downloadBand: string; uploadBand: string }[];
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

/** The settings that are in use. */
export const kestroGetWanFlowCtrl = deviceCommand({
  method: 'devSta.get',
  module: 'flowctrl',
  form: 'record',
  result: as<FlowControl | undefined>,
});

export const kestroSetWanFlowCtrl = deviceCommand((host: Host, sid: Sid, document: FlowControl, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devConfig.set',
  module: 'flowctrl',
  data: document,
  form: 'record',
}));
