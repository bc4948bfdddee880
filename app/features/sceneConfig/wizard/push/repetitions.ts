import type { DeviceLog } from '#/services/cloud/sceneConfig';

/**
 * The failed commands that the user lets the devices carry out again. A repeated command appears in the cloud's log as
 * a new one. Each press on "Retry" begins a round.
 */
export type Repetitions = {
  round: number;
  /** The round in which each failed command was repeated. */
  repeatedIn: Map<DeviceLog['id'], number>;
  /** The round in which each command of the log first appeared. */
  appearedIn: Map<DeviceLog['id'], number>;
};

export const isFailed = ({ status }: DeviceLog) => status === 'FAIL';

export const noRepetitions = (): Repetitions => ({ round: 0, repeatedIn: new Map(), appearedIn: new Map() });

export const noteRepeated = (repetitions: Repetitions, failedCommands: DeviceLog[]) => {
  repetitions.round++;
  const { round, repeatedIn } = repetitions;
  for (const { id } of failedCommands) if (!repeatedIn.has(id)) repeatedIn.set(id, round);
};

export const noteAppeared = ({ round, appearedIn }: Repetitions, log: DeviceLog[]) => {
  for (const { id } of log) if (!appearedIn.has(id)) appearedIn.set(id, round);
};

/**
 * Returns the ids of the failed commands that a new command in the log replaces. Whenever the user repeats failed
 * commands, a round begins. Each repetition appears in that round or later, as a new command of the same type for the
 * same device. It replaces only one failed command.
 */
const findReplaced = (commands: DeviceLog[], { repeatedIn, appearedIn }: Repetitions) => {
  const roundOf = ({ id }: DeviceLog) => appearedIn.get(id) ?? 0;
  const newCommands = commands.filter((command) => roundOf(command) > 0).sort((a, b) => roundOf(a) - roundOf(b));
  const replacedIds = new Set<DeviceLog['id']>();
  for (const [id, round] of repeatedIn) {
    const failedCommand = commands.find((command) => command.id === id && isFailed(command));
    if (!failedCommand) continue;
    const { devSn, execTypeName } = failedCommand;
    const isRepetition = (command: DeviceLog) =>
      roundOf(command) >= round && command.devSn === devSn && command.execTypeName === execTypeName;
    const index = newCommands.findIndex(isRepetition);
    if (index < 0) continue;
    newCommands.splice(index, 1);
    replacedIds.add(id);
  }
  return replacedIds;
};

/**
 * Leaves out the failed commands whose repetition has appeared. With `isExpected`, the other repeated ones show as
 * waiting: their repetition may still appear.
 */
export const withRepetitions = (commands: DeviceLog[], repetitions: Repetitions, isExpected: boolean): DeviceLog[] => {
  const replacedIds = findReplaced(commands, repetitions);
  return commands
    .filter(({ id }) => !replacedIds.has(id))
    .map((command) => {
      const isWaiting = isExpected && isFailed(command) && repetitions.repeatedIn.has(command.id);
      return isWaiting ? { ...command, status: 'QUEUE' } : command;
    });
};
