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

/** The kinds that the cloud can switch for a network; `other` has the types without a kind. */
export const alarmKindsOf = (switches: WarnSwitch[]): AlarmKind[] => {
  const named = new Set(Object.values(kinds).flat());
  const other = switches.map(({ warnType }) => warnType).filter((type) => !named.has(type));
  return Object.entries({ ...kinds, other }).flatMap(([name, all]) => {
    const kindSwitches = switches.filter(({ warnType }) => all.includes(warnType));
    if (!kindSwitches.length) return [];
    const on = kindSwitches.filter(({ warnEnable }) => warnEnable).length;
    const state = on === kindSwitches.length ? 'on' : on ? 'partly' : 'off';
    return { name, types: kindSwitches.map(({ warnType }) => warnType), state };
  });
};
