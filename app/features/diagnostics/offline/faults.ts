import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isRestarting } from '#/model/devices/sentAway';
import type { FoundDevice } from '#/services/cloud/offlineDiagnosis';

// Why devices are offline. Main devices find devices near by, even if those have no connection. Each of them reports
// its faults by the codes "A" to "E". The other codes are the application's own.

/** What the user asks for: why devices are offline, or which devices are near by. "new" are those without a network. */
export type FaultView = 'offline' | 'nearby' | 'new';

type Fault = {
  reason: string;
  /** What to do, in order. */
  advice: string[];
  nearby?: Partial<Pick<Fault, 'reason' | 'advice'>>;
  new?: Fault['nearby'];
  /** Other views show the device as not found. */
  only?: FaultView;
};

const connection = ['netInfo.connVuTest', 'netInfo.connVuAdvice1'];

const faults: Record<string, Fault> = {
  A: { reason: 'netInfo.wanNotConnected', advice: ['netInfo.pleaseCheckWan', 'netInfo.abnormalTipLed'] },
  B: {
    reason: 'netInfo.deviceNoIp',
    advice: [...connection, 'netInfo.connVuAdvice2', 'netInfo.connVuAdvice3'],
    nearby: { advice: [...connection, 'netInfo.connVuAdvice4'] },
  },
  C: { reason: 'netInfo.devNoDefaultRoute', advice: ['netInfo.resetWan'] },
  D: { reason: 'netInfo.routingBlock', advice: ['netInfo.resetWan'] },
  E: { reason: 'netInfo.existMoreDhcp', advice: ['netInfo.findDhcpInNet'] },
  Z: { reason: 'netInfo.notFountDev', advice: ['netInfo.notFountDevTip'] },
  Z0: {
    reason: 'netInfo.devSoftwareLowerTip',
    advice: ['netInfo.devSoftwareLowerReason1', 'netInfo.devSoftwareLowerReason2'],
    nearby: { reason: 'netInfo.devVersionNotSupport' },
  },
  Z2: { reason: 'netInfo.pppoeCall', advice: ['netInfo.pppoeCallTip'] },
  Z3: { reason: 'netInfo.intelligentClose', advice: ['netInfo.intelligentCloseTip'] },
  Z100: { reason: 'netInfo.cannotRemoteDev', advice: ['netInfo.cannotRemoteDevTip'], only: 'offline' },
  Z5: {
    reason: 'common.unknow',
    advice: ['netInfo.devWirelessSignalNormal'],
    new: { reason: 'netInfo.newDevice', advice: ['netInfo.newDeviceTip'] },
  },
  installing: { reason: 'deviceUpdate.upgrading', advice: ['deviceUpdate.keepPower'], only: 'offline' },
  restarting: { reason: 'devDetail.restarting', advice: ['devDetail.restartingText'], only: 'offline' },
  LOQ: { reason: 'netInfo.devNotSupport', advice: ['netInfo.devNotSupportTip'], only: 'offline' },
};
const notFound = faults.Z as Fault;

/**
 * Returns the reason for a device's fault, and what to do. `codes`: as the main device reports them; the last one
 * gives the reason, all of them the advice.
 */
export const explainFault = (codes: string[], view: FaultView = 'offline'): { reason: string; advice: string[] } => {
  const explainedFaults = codes.map((code) => {
    const fault = faults[code] ?? notFound;
    if (fault.only && fault.only !== view) return notFound;
    return view === 'offline' ? fault : { ...fault, ...fault.nearby, ...(view === 'new' && fault.new) };
  });
  return {
    reason: I18n.t((explainedFaults.at(-1) ?? notFound).reason),
    advice: explainedFaults.flatMap(({ advice }) => advice).map((key) => I18n.t(key)),
  };
};

const MIN_GENERATION = 11;

/** Returns the code for a device that reports only "Z", from its other answers. */
const deriveCode = ({ isPPPOE, runMode, linkStatus }: FoundDevice, view: FaultView): string => {
  if (isPPPOE && isPPPOE !== 'no') return 'Z2';
  if (runMode && runMode !== 'component') return 'Z3';
  return view === 'offline' && linkStatus === 'offline' ? 'Z100' : 'Z5';
};

const codesOf = (foundDevice: FoundDevice, view: FaultView): string[] => {
  const codes = (foundDevice.fault ?? []).map(String);
  return codes.length && codes[0] !== 'Z' ? codes : [deriveCode(foundDevice, view)];
};

export const isSwitch = ({ productType }: DeviceRecord): boolean => productType === 'LOQ' || productType === 'FEP';

/**
 * Returns an offline device's fault codes. Without `foundDevices`, the answers of main devices, they come from its
 * record alone.
 */
export const faultOf = (device: DeviceRecord, foundDevices?: FoundDevice[]): string[] => {
  if (isRestarting(device)) return ['restarting'];
  if (isSwitch(device)) return ['LOQ'];
  const { softwareVersion } = device;
  if (!judgeNewVersion(softwareVersion, MIN_GENERATION) && (softwareVersion || !foundDevices)) return ['Z0'];
  const ownDevice = foundDevices?.find(({ sn }) => sn === device.serialNumber);
  return ownDevice ? codesOf(ownDevice, 'offline') : ['Z'];
};

export type FaultGroup = { fault: string[]; devices: DeviceRecord[] };

/** Groups offline devices by their fault. `installing`: the serial numbers of devices that are installing firmware. */
export const groupByFault = (
  devices: DeviceRecord[],
  foundDevices?: FoundDevice[],
  installing: string[] = [],
): FaultGroup[] => {
  const groups = new Map<string, FaultGroup>();
  for (const device of devices) {
    const fault = installing.includes(device.serialNumber) ? ['installing'] : faultOf(device, foundDevices);
    const group = groups.get(`${fault}`) ?? { fault, devices: [] };
    group.devices.push(device);
    groups.set(`${fault}`, group);
  }
  return [...groups.values()];
};

/**
 * Returns those of the found devices that belong to no network, or to one of `networkIds` without being online there
 * (`onlineSerialNumbers`). Each has its fault codes.
 */
export const strayDevices = (
  foundDevices: FoundDevice[],
  networkIds: string[],
  onlineSerialNumbers: string[],
): FoundDevice[] =>
  foundDevices
    .filter(
      ({ sn, networkId }) =>
        networkId === '0' || (networkIds.includes(`${networkId}`) && !onlineSerialNumbers.includes(sn)),
    )
    .map((device) => ({ ...device, fault: codesOf(device, 'nearby') }));
