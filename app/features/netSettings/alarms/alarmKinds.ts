import type { WarnSwitch } from '#/services/cloud/monitor';

/** The cloud's types of alarms, by the kinds that users see. */
const kinds: Record<string, number[]> = {
  offline: [1001],
  switches: [7002, 7003, 7004, 7006, 7007, 7008, 7009, 7010],
  cameraPort: [7012],
  bandwidth: [9003, 9004],
  addresses: [9008, 9009],
  dhcp: [12040, 12042],
  controllers: [12122],
  community: [16001],
};

export type AlarmKind = {
  name: string;
  types: number[];
  /** "partly" if only some of its types are on. */
  state: 'on' | 'partly' | 'off';
};

/** Returns whether these alarms are on, as one kind. */
const kindOf = (name: string, switches: WarnSwitch[]): AlarmKind => {
  const types = switches.map(({ warnType }) => warnType);
  if (switches.every(({ warnEnable }) => warnEnable)) return { name, types, state: 'on' };
  return { name, types, state: switches.some(({ warnEnable }) => warnEnable) ? 'partly' : 'off' };
};

/** Returns the kinds that the cloud can switch for a network. The last one, `other`, has the types without a kind. */
export const alarmKindsOf = (switches: WarnSwitch[]): AlarmKind[] => {
  const alarmKinds: AlarmKind[] = [];
  for (const [name, types] of Object.entries(kinds)) {
    const kindSwitches = switches.filter(({ warnType }) => types.includes(warnType));
    if (kindSwitches.length) alarmKinds.push(kindOf(name, kindSwitches));
  }
  const namedTypes = Object.values(kinds).flat();
  const otherSwitches = switches.filter(({ warnType }) => !namedTypes.includes(warnType));
  if (otherSwitches.length) alarmKinds.push(kindOf('other', otherSwitches));
  return alarmKinds;
};
