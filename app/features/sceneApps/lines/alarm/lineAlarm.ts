import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { getWarnConfList, updateGroupWarn, type WarnSwitch } from '#/services/cloud/monitor';

/** The cloud warns when a line carries more than `percentage` of its bandwidth for `continuousNum` minutes. */
type Threshold = { continuousNum: number; percentage: number };

/** Outgoing and incoming traffic have two types of alarms, which the user sees as one. */
const WARN_TYPES = [9003, 9004];

export const alarmKey = ({ lnid }: NetworkRecord) => ['lineAlarm', lnid];

type Row = WarnSwitch & Partial<Threshold>;

/** Reads the settings of both types of alarms. One that the cloud doesn't have is off. */
const readRows = async (network: NetworkRecord): Promise<Row[]> => {
  const { data } = await atCloud(network, () => getWarnConfList(network));
  const rows = demandList(data).filter(({ warnType }) => WARN_TYPES.includes(warnType));
  return WARN_TYPES.map(
    (warnType) =>
      rows.find((row) => row.warnType === warnType) ?? {
        warnType,
        warnEnable: false,
        warnWxEnable: false,
        warnEmailEnable: false,
      },
  );
};

/** Returns the threshold, which both types share. */
const thresholdOf = (rows: Row[]): Partial<Threshold> => {
  const rowWithCount = rows.find(({ continuousNum }) => continuousNum);
  return { continuousNum: rowWithCount?.continuousNum, percentage: rowWithCount?.percentage };
};

const isAnyOn = (rows: Row[]) => rows.some(({ warnEnable }) => warnEnable);

export type LineAlarm = Partial<Threshold> & { isOn: boolean };

export const readAlarm = async (network: NetworkRecord): Promise<LineAlarm> => {
  const rows = await readRows(network);
  return { isOn: isAnyOn(rows), ...thresholdOf(rows) };
};

const saveRows = (network: NetworkRecord, rows: Row[]) => {
  const isSaved = async () => {
    const currentRows = await readRows(network);
    return rows.every((row, index) =>
      Object.entries(row).every(([name, value]) => currentRows[index]?.[name as keyof Row] === value),
    );
  };
  return changeAtCloud(network, () => updateGroupWarn(network, rows), isSaved);
};

/**
 * Changes how full an Internet line has to be, and for how long, until the cloud warns the user. Switches these
 * warnings on if they are off: those that reached him neither by WeChat nor by mail are then sent both ways.
 */
export const setAlarm = async (network: NetworkRecord, changes: Partial<Threshold>): Promise<void> => {
  // One row is for outgoing traffic, one for incoming.
  const rows = await readRows(network);
  const threshold = { ...thresholdOf(rows), ...changes };
  const switchOn = (row: Row): Row => {
    const reachesUser = row.warnWxEnable || row.warnEmailEnable;
    return {
      ...row,
      warnEnable: true,
      ...(!reachesUser && ({ warnWxEnable: true, warnEmailEnable: true } satisfies Partial<Row>)),
    };
  };
  const activeRows = isAnyOn(rows) ? rows : rows.map(switchOn);
  await saveRows(
    network,
    activeRows.map((row) => ({ ...row, ...threshold })),
  );
};

/** Switches the alarm off. Its threshold stays for the next time. */
export const endAlarm = (network: NetworkRecord): Promise<void> =>
  saveRows(
    network,
    WARN_TYPES.map((warnType) => ({ warnType, warnEnable: false, warnWxEnable: false, warnEmailEnable: false })),
  );
