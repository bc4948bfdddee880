import { speedText } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { ShownPort } from '#/model/switch/panelRows';
import { speedCodeOf } from '#/services/switch/loq/loqPorts';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { checkAllowVlan, numExTora, vlansIn } from '#/services/switch/vlanText';

type Rate = { speed: string; duplex: string };

/** The settings of a port. `permitted`: the VLANs that a trunk lets through, "1,10-20". */
export type PortForm = Rate & {
  enable: boolean;
  poe: boolean;
  isTrunk: boolean;
  /** The access VLAN, or a trunk's native one. */
  vlan: number;
  permitted: string;
};

const AUTO = 'Auto';

export const formOf = (
  port: Pick<SwitchPort, 'speedConf' | 'duplexMode' | 'type' | 'vlan' | 'vlanList'> & {
    enable?: string;
    poeAdminStatus?: string;
  },
): PortForm => ({
  enable: port.enable !== 'false',
  poe: port.poeAdminStatus === 'On',
  speed: port.speedConf || AUTO,
  duplex: port.duplexMode || AUTO,
  isTrunk: port.type === 'Trunk',
  vlan: Number(port.vlan) || 1,
  permitted: numExTora(vlansIn(port.vlanList)),
});

const HALF_DUPLEX_SPEEDS = ['10M', '100M'];

const duplexesOf = (speed: string) => {
  if (speed === AUTO) return [AUTO];
  return HALF_DUPLEX_SPEEDS.includes(speed) ? ['Half', 'Full'] : ['Full'];
};

/** Returns the speeds that a port can be set to. `byCode`: for the switch itself, which knows only some pairs. */
export const ratesOf = ({ speetData }: ShownPort, byCode: boolean): Rate[] =>
  speetData
    .flatMap(({ value: speed }) => duplexesOf(speed).map((duplex) => ({ speed, duplex })))
    .filter(({ speed, duplex }) => !byCode || speed === AUTO || speedCodeOf(speed, duplex));

export const portRateText = ({ speed, duplex }: Rate): string => {
  if (speed === AUTO) return I18n.t('switch.speedAuto');
  const rate = speedText(speed);
  return duplex === 'Half' ? listed([rate, I18n.t('switch.halfDuplex')]) : rate;
};

export type PortChange = { enable: boolean; poe: boolean; rate: boolean; vlan: boolean };

const isSameVlans = (a: string, b: string) => numExTora(vlansIn(a)) === numExTora(vlansIn(b));

export const changesOf = (before: PortForm, after: PortForm): PortChange => ({
  enable: before.enable !== after.enable,
  poe: before.poe !== after.poe,
  rate: before.speed !== after.speed || before.duplex !== after.duplex,
  vlan:
    before.isTrunk !== after.isTrunk ||
    before.vlan !== after.vlan ||
    (after.isTrunk && !isSameVlans(before.permitted, after.permitted)),
});

/** Returns the VLANs that are proposed for a port that becomes a trunk. */
export const proposedVlans = ({ permitted }: PortForm, vlans: number[], isFep: boolean): string => {
  if (isFep && (permitted === '1' || !permitted)) return '1-4094';
  return permitted || numExTora(vlans);
};

/**
 * Returns what is wrong with the VLANs that the user lets a port carry, as a text, or undefined if nothing is. Only a
 * trunk, a port with several VLANs, is checked. `vlans`: those of the switch, which must contain them, except on
 * managed ones (`isFep`).
 */
export const faultOfPermitted = (
  { isTrunk, permitted, vlan }: PortForm,
  before: PortForm,
  vlans: number[],
  isFep: boolean,
): string | undefined => {
  if (!isTrunk) return undefined;
  const { success, msg } = checkAllowVlan(permitted.replace(/\s/g, ''));
  if (!success) return msg;
  const permittedVlans = vlansIn(permitted);
  const hadFirstVlan = before.isTrunk && vlansIn(before.permitted).includes(1);
  if (hadFirstVlan && !permittedVlans.includes(1)) return I18n.t('switch.vlanDelFail');
  const missingVlans = isFep ? [] : permittedVlans.filter((id) => !vlans.includes(id));
  if (missingVlans.length) return I18n.t('switch.vlanMissing', { vlans: numExTora(missingVlans) });
  // With its native VLAN alone, the port would be an access port again.
  return permittedVlans.every((id) => id === vlan) ? I18n.t('switch.trunkNeedsMore') : undefined;
};

/** Adds the VLANs that the user has added to those that are permitted now, and takes away those that he has removed. */
const mergePermitted = (before: PortForm, after: PortForm, currentForm: PortForm) => {
  const vlansBefore = vlansIn(before.permitted);
  const vlansAfter = vlansIn(after.permitted);
  const addedVlans = vlansAfter.filter((id) => !vlansBefore.includes(id));
  const isRemoved = (id: number) => vlansBefore.includes(id) && !vlansAfter.includes(id);
  return numExTora([...vlansIn(currentForm.permitted).filter((id) => !isRemoved(id)), ...addedVlans]);
};

/** Applies the user's changes to the port's current settings. */
export const mergeForm = (before: PortForm, after: PortForm, currentForm: PortForm): PortForm => {
  const changes = Object.entries(after).filter(([name, value]) => before[name as keyof PortForm] !== value);
  const mergedForm: PortForm = { ...currentForm, ...Object.fromEntries(changes) };
  // A user who changes the permitted VLANs wants a trunk.
  if (mergedForm.permitted !== currentForm.permitted && before.permitted !== after.permitted) {
    mergedForm.isTrunk = after.isTrunk;
  }
  const wasAlwaysTrunk = before.isTrunk && currentForm.isTrunk && mergedForm.isTrunk;
  return wasAlwaysTrunk ? { ...mergedForm, permitted: mergePermitted(before, after, currentForm) } : mergedForm;
};
