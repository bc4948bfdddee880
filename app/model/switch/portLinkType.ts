import { I18n } from '#/core/text/I18n';
import type { SwitchPort } from '#/services/switch/SwitchPort';

/** The kinds of devices on a port. "weizhi": unknown. "needToCheck": the user has yet to confirm it. */
const kinds = {
  AC: ['ac_new', 'utils.wirelessAc'],
  AP: ['ap_new', 'utils.wirelessAp'],
  BRIDGE: ['bridgeNew', 'utils.netBridge'],
  CAMERA: ['cameraNew', 'utils.camera2'],
  EXIT_ROUTER: ['gateway_new', 'utils.exitRouter'],
  NVR: ['nvr_new', 'utils.dvr'],
  PC: ['pc_new', 'PC'],
  PRINTER: ['printerNew', 'utils.printer'],
  SERVER: ['serverNew', 'utils.server'],
  SWITCH: ['switch_new', 'utils.switch'],
  weizhi: ['weizhi1', 'common.unknow'],
  OTHER: ['peizhi_new', 'utils.other'],
  IPC: ['cameraNew', 'utils.camera2'],
  needToCheck: ['weizhi1', 'utils.modify'],
} as const;

export type PortLinkType = keyof typeof kinds;
type LinkIcon = (typeof kinds)[PortLinkType][0];

/** Returns the icon and the name of a kind of device. */
export const deviceLinkType = (kind: string | undefined): { deviceIconName: LinkIcon; deviceName: string } => {
  const [deviceIconName, key] = Object.hasOwn(kinds, kind ?? '')
    ? kinds[kind as PortLinkType]
    : (['weizhi1', 'utils.other'] as const);
  return { deviceIconName, deviceName: key === 'PC' ? key : I18n.t(key) };
};

/** Returns the kind of device that the cloud has recognised on a port, by its name among the marks. */
export const recognisedKind = ({ typeAuto }: SwitchPort): string => `${typeAuto ?? ''}`.replace(/^IPC$/, 'CAMERA');
