import type { WeekSchedule } from '#/core/helpers/weekday';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { inWifiTurn } from '#/features/netSettings';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { ensureWritable } from '../../shared/ensureWritable';
import {
  getPowerIsOpen,
  getSsidList,
  getWitiTimeIsOpen,
  neverQuiet,
  saveWifiConfig,
  setHealthyConfig,
  timesOf,
} from './healthModeApi';

/** 0: when the Wi-Fi is on the air; 1: when its radios are quiet. */
export type SetType = 0 | 1;

export const healthKey = ({ lnid }: NetworkRecord) => ['health', lnid];

const readers = { 0: getWitiTimeIsOpen, 1: getPowerIsOpen };

const keyOf = (network: NetworkRecord, setType: SetType) => [...healthKey(network), setType];

export const useHealthTimes = (network: NetworkRecord, setType: SetType) =>
  useRead(keyOf(network, setType), () => readers[setType](network));

/** Pages show it at once, and read it anew later. */
const show = (network: NetworkRecord, setType: SetType, time?: WeekSchedule) =>
  queryClient.setQueryData(keyOf(network, setType), { time });

export const isSame = (a?: WeekSchedule, b?: WeekSchedule) => isObjectContained(a, b) && isObjectContained(b, a);

/** Fails unless the cloud has taken it. Where its answer was lost, a look tells. */
const demandTaken = async ({ success, code, msg }: CloudResult, isTaken: () => Promise<boolean>) => {
  if (success) return;
  const isLost = code === undefined;
  if (!isLost || !(await isTaken().catch(() => false))) throw new Error(msg);
};

/** Every SSID of the network gets these times, or none. */
const setWifiTimes = (network: NetworkRecord, time?: WeekSchedule) =>
  inWifiTurn(network, async () => {
    const tmngt = time
      ? { tmngtName: 'SELF_DEFINED', tmmode: 'def', ssidTmngInfo: time }
      : { tmngtName: '', tmmode: 'all', ssidTmngInfo: null };
    const list = (await getSsidList(network)).map((ssid) => ({ ...ssid, tmngt, supportTmngt: true }));
    await demandTaken(await saveWifiConfig(network, list), async () =>
      (await getSsidList(network)).every((ssid) => isSame(time, timesOf(ssid))),
    );
  });

const setQuietTimes = async (network: NetworkRecord, time?: WeekSchedule) => {
  const config = time ? { enable: true, tmngtName: '', tmngInfo: time } : neverQuiet;
  await demandTaken(await setHealthyConfig(network, config), async () =>
    isSame(time, (await getPowerIsOpen(network)).time),
  );
};

const writers = { 0: setWifiTimes, 1: setQuietTimes };

/**
 * Has the home follow these times; without any, the Wi-Fi is always on the air, or never quiet. Fails when they are no
 * longer those that were `known`.
 */
export const setHealthTimes = async (
  network: NetworkRecord,
  setType: SetType,
  time?: WeekSchedule,
  known?: { time?: WeekSchedule },
) => {
  await ensureWritable(network);
  const now = known && (await readers[setType](network));
  if (!now || !isSame(now.time, time)) {
    if (!isSame(now?.time, known?.time)) throw new Error(I18n.t('healtMode.changed'));
    await writers[setType](network, time);
  }
  show(network, setType, time);
};

/** Ends both schedules. */
export const clearAllHealth = async (network: NetworkRecord) => {
  await ensureWritable(network);
  try {
    await setWifiTimes(network);
    show(network, 0);
    if ((await getPowerIsOpen(network)).time) await setQuietTimes(network);
    show(network, 1);
  } catch (error) {
    console.log('the times of the Wi-Fi could not be cleared', error);
    throw new Error(I18n.t('healtMode.clearNo'));
  }
};
