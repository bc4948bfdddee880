import { I18n } from '#/core/text/I18n';
import { as, deviceCommand, type ModuleFields } from './deviceCommand';

const row = { module: 'dev_diag', form: 'record' } as const;

export const startDeviceCheck = deviceCommand({
  ...row,
  method: 'devSta.set',
  data: { user: 'app', action: 'start' } satisfies ModuleFields,
});

export type DeviceCheck = {
  /** "100.00%" at the end. */
  process?: string;
  /** What was checked; the inner `list` holds what was found. */
  list?: { code: string; status: string; list?: { code: string; data?: object }[] }[];
};

export const getDeviceCheckResult = deviceCommand({
  ...row,
  method: 'devSta.get',
  result: as<DeviceCheck | undefined>,
});

/** By code, the name of the texts for what a device checks. */
const checks: Record<string, string> = {
  '1000000001': 'ports',
  '1000000002': 'addressConflict',
  '1000000003': 'loop',
  '1000000004': 'dhcp',
  '1000000005': 'internet',
  '1000000006': 'cloud',
};
/** By code, the name of the texts for what it can find. */
const findings: Record<string, string> = {
  '1000000011': 'reachable',
  '1000000012': 'unreachable',
  '1000000013': 'noResult',
  '1000000101': 'noLink',
  '1000000105': 'noInternet',
};

export type CheckItem = { name: string; error: string; reason: string; advice: string };

/** Returns the texts for a code of the self-check. `data` is what the device sent with it. */
export const getDeviceCheckByCode = (code: string, data?: object | null): CheckItem => {
  const finding = findings[code];
  const text = (part: keyof CheckItem) =>
    finding ? I18n.t(`deviceCheck.${finding}.${part}`, { port: I18n.t('deviceCheck.aPort'), ...data }) : '';
  const check = checks[code];
  return {
    name: check ? I18n.t(`deviceCheck.${check}.name`) : text('name') || code,
    error: text('error'),
    reason: text('reason'),
    advice: text('advice'),
  };
};
