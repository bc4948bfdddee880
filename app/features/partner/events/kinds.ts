import { Colors } from '#/core/constants/Colors';
import { useRead } from '#/core/useRead';
import { getScheduleType, type ScheduleTypeEntry } from './eventCalls';

/** The kinds' colours, by number. */
export const scheduleColor = ['#12C063', '#F29938', '#40E0D0', '#DAA520', '#8B4513', '#FF4500', '#F08080'];

export const kindColor = (type: number): string => scheduleColor[type] ?? Colors.primary5;

/** Empty for a kind that the cloud doesn't name. */
export const kindName = (kinds: ScheduleTypeEntry[], type?: number): string =>
  kinds.findLast((kind) => kind.type === type)?.name ?? '';

/**
 * Returns undefined until the kinds are read. `knownKinds`: the kinds that another screen has read, maybe only some.
 */
export const useKinds = (knownKinds: ScheduleTypeEntry[] = []): ScheduleTypeEntry[] | undefined =>
  useRead(['kinds of events', ...knownKinds.map(({ type }) => type)], async () =>
    knownKinds.length ? knownKinds : getScheduleType(),
  ).data;
