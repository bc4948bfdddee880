import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { isLayer3Port } from '#/model/switch/portState';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { placeOf } from './portPlace';

export type SpeedChoice = { name: string; value: string; key: string; isCheck: boolean };

/** Managed switches whose fibre ports take one speed only. */
const ONE_SPEED_FIBRE = ['FEP224', 'FEP248'];

const speedsOf = (portName: string, isNarrow: boolean, isGigabitOnly: boolean, isOneSpeed: boolean): string[] => {
  switch (portName.slice(0, 2)) {
    case 'Gi':
      if (!isNarrow) return ['10M', '100M', '1000M'];
      if (isGigabitOnly) return ['', '1000M'];
      return isOneSpeed ? ['1000M'] : ['100M', '1000M'];
    case 'Te':
      return isNarrow && isOneSpeed ? ['1000M'] : ['1000M', '10G'];
    case 'Tw':
      return ['20G'];
    default:
      return ['10M', '100M'];
  }
};

/**
 * Returns the speeds that a port can be set to. `isNarrow`: without the low ones, as for fibre ports. `isGigabitOnly`:
 * only 1000M. A choice's key counts the speeds that the hardware knows, so numbers may be missing.
 */
export const portSpeedOptions = (
  { portName = '' }: SwitchPort,
  isNarrow: boolean,
  isGigabitOnly: boolean,
  device: { productClass?: string; deviceType?: unknown },
  fromNimbo: boolean,
): SpeedChoice[] => {
  const model = String((fromNimbo ? device.productClass : device.deviceType) ?? '');
  return ['Auto', ...speedsOf(portName, isNarrow, isGigabitOnly, ONE_SPEED_FIBRE.includes(model))]
    .map((name, index) => ({ name, value: name, key: `speed${index}`, isCheck: index === 0 }))
    .filter(({ name }) => name);
};

const NO_GROUP = -1;
const numbersOf = (ports: SwitchPort[]) => listed(ports.map(placeOf));

/**
 * Whether a port can be selected beside others, to set them together. Ports of one group are set together, and never
 * with others. `notCanMsg` is the reason only if it can't.
 */
export const isCanSetPortTogether = (
  selectedPorts: SwitchPort[] = [],
  addedPort?: SwitchPort,
): { isCanSet: boolean; notCanMsg: string } => {
  const group = selectedPorts.at(-1)?.aggregate_port;
  if (group === undefined || group === addedPort?.aggregate_port) {
    return { isCanSet: true, notCanMsg: numbersOf(selectedPorts) };
  }
  let groupedPorts = selectedPorts;
  if (group === NO_GROUP) groupedPorts = addedPort ? [addedPort] : [];
  return {
    isCanSet: false,
    notCanMsg: I18n.t('switch.aggregateMsg', { count: groupedPorts.length, portArrStr: numbersOf(groupedPorts) }),
  };
};

const FIBRE_MEDIA = 2;

/** Whether a port can be set at all. `message`: the reason for a layer 3 port. */
export const isSetMediaType = (
  port: SwitchPort,
  message = I18n.t('switch.switchPortEnableMsg'),
): { success: boolean; msg: string } => {
  if (port.media_flag === 1 && port.media_type_real !== port.media_type)
    return {
      success: false,
      msg: I18n.t(port.media_type_real === FIBRE_MEDIA ? 'utils.modeOptical' : 'utils.modeElectrical'),
    };
  return isLayer3Port(port) ? { success: false, msg: message } : { success: true, msg: '' };
};
