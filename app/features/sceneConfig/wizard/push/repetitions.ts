import type { DeviceLog } from '#/services/cloud/sceneConfig';

/**
 * The failed commands that the user lets the devices carry out again. Each has the time of the newest command in the
 * cloud's log at that moment, because its repetition appears there as a new command.
 */
export type Repetitions = Map<DeviceLog['id'], number>;

export const isFailed = ({ status }: DeviceLog) => status === 'FAIL';

/**
 * Leaves out the failed commands that a newer one of the same type for the same device has replaced. With `isExpected`,
 * the other repeated ones show as waiting: their repetition may still appear.
 */
export const withRepetitions = (commands: DeviceLog[], repetitions: Repetitions, isExpected: boolean): DeviceLog[] =>
  commands.flatMap((command) => {
    const repeatedAt = repetitions.get(command.id);
    if (repeatedAt === undefined || !isFailed(command)) return command;
    const isReplaced = commands.some(
      ({ devSn, execTypeName, createTime }) =>
        devSn === command.devSn && execTypeName === command.execTypeName && createTime > repeatedAt,
    );
    if (isReplaced) return [];
    return isExpected ? { ...command, status: 'QUEUE' } : command;
  });
