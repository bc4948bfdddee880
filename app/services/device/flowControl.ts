import { I18n } from '#/core/text/I18n';
import { DeviceError, reworded } from './DeviceError';
import { deviceCommand, type Host, type Sid, whole } from './deviceCommand';
import { type Stamps, stamp } from './stamp';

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

const change = deviceCommand((host: Host, sid: Sid, data: FlowControl) => ({
  host,
  sid,
  timeout: 5000,
  method: 'devConfig.set',
  module: 'flowctrl',
  data,
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip4',
  result: whole,
}));

/** Lays the changes over the gateway's settings. Undefined: the gateway refused. */
export const kestroSetFlowCtrl = async (host: Host, sid: Sid, changes: FlowControl) => {
  const present = await kestroGetFlowCtrl(host, sid).catch((error) => {
    throw reworded(I18n.t('utils.invalidThisOperateNowTip4'), error);
  });
  return change(host, sid, stamp({ ...present, ...changes }));
};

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

const ownRules = {
  timeout: 5000,
  module: 'flowctrl_udp',
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip3',
} as const;

/** The user's own rules. Undefined: the gateway refused. */
export const kestroGetFlowCtrl_udp = deviceCommand((sid: Sid) => ({
  ...ownRules,
  sid,
  method: 'devSta.get',
  needsData: true,
  expired: 'utils.pleaseLoginAgain',
}));

export const kestroSetFlowCtrl_udp = deviceCommand((sid: Sid, document: object) => ({
  ...ownRules,
  sid,
  method: 'devConfig.set',
  data: document,
  needsData: 'utils.netPoorTip2',
  result: whole,
}));
