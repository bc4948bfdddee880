import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import type { WeekSchedule } from '#/core/helpers/weekday';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { queryClient, useRead } from '#/core/useRead';
import { inWifiTurn } from '#/features/netSettings';
import { refreshZone } from '#/model/clients/routerZone';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import {
  getPowerIsOpen,
  getSsidList,
  getWitiTimeIsOpen,
  type HealthSsid,
  neverQuiet,
  saveWifiConfig,
  setHealthyConfig,
  weekScheduleOf,
} from './healthModeApi';
import { QUIET_HOURS, type SetType, WIFI_HOURS } from './kinds';

export const healthKey = ({ lnid }: NetworkRecord) => ['health', lnid];

const readers = { [WIFI_HOURS]: getWitiTimeIsOpen, [QUIET_HOURS]: getPowerIsOpen };

const keyOf = (network: NetworkRecord, setType: SetType) => [...healthKey(network), setType];

export const useHealthTimes = (network: NetworkRecord, setType: SetType) =>
  useRead(keyOf(network, setType), () => {
    // Pages that show the hours also show what applies now, by the home's clock.
    void refreshZone(network, keyOf(network, setType));
    return readers[setType](network);
  });

/** Shows the new times at once. They are read again later. */
const show = (network: NetworkRecord, setType: SetType, time?: WeekSchedule) =>
  queryClient.setQueryData(keyOf(network, setType), { time });

export const isSameSchedule = (schedule?: WeekSchedule, otherSchedule?: WeekSchedule) =>
  isObjectContained(schedule, otherSchedule) && isObjectContained(otherSchedule, schedule);

/**
 * Sets the hours at which all Wi-Fis of the network are on. Without `time`, they are always on. Each Wi-Fi stores that
 * as `tmngt`.
 */
const setWifiTimes = (network: NetworkRecord, time?: WeekSchedule) => {
  const tmngt = time
    ? { tmngtName: 'SELF_DEFINED', tmmode: 'def', ssidTmngInfo: time }
    : { tmngtName: '', tmmode: 'all', ssidTmngInfo: null };
  // SSIDs with a named schedule have the mode "def" but no times.
  const isSet = (ssid: HealthSsid) =>
    (ssid.tmngt?.tmmode === 'def') === !!time && isSameSchedule(time, weekScheduleOf(ssid));
  const edit = (list: HealthSsid[]) =>
    list.map((ssid): HealthSsid => (isSet(ssid) ? ssid : { ...ssid, tmngt, supportTmngt: true }));
  const wifis: DocumentAccess<HealthSsid[]> = {
    read: () => getSsidList(network),
    write: (list) => ensureSuccess(saveWifiConfig(network, list)),
  };
  return inWifiTurn(network, () =>
    makeChange(
      () => readModifyWrite(wifis, edit),
      () => isChanged(wifis, edit),
    ),
  );
};

/** Sets the hours at which the radios of the network are quiet. Without `time`, they never are. */
const setQuietTimes = async (network: NetworkRecord, time?: WeekSchedule) => {
  const config = time ? { enable: true, tmngtName: '', tmngInfo: time } : neverQuiet;
  const isSet = async () => isSameSchedule(time, (await getPowerIsOpen(network)).time);
  await makeChange(() => ensureSuccess(setHealthyConfig(network, config)), isSet);
};

const writers = { [WIFI_HOURS]: setWifiTimes, [QUIET_HOURS]: setQuietTimes };

/**
 * Sets the hours at which the home's Wi-Fi is on, or its radios are quiet. Without `time`, it is always on, or never
 * quiet. With `before`, the hours as the user saw them, throws if another user has changed them since.
 */
export const setHealthTimes = async (
  network: NetworkRecord,
  setType: SetType,
  time?: WeekSchedule,
  before?: { time?: WeekSchedule },
) => {
  await demandWriting(network);
  // Without `before`, nothing is compared: the hours are written in any case.
  const current = before && (await readers[setType](network));
  if (!current || !isSameSchedule(current.time, time)) {
    if (!isSameSchedule(current?.time, before?.time)) throw new Error(I18n.t('healtMode.changed'));
    await writers[setType](network, time);
  }
  show(network, setType, time);
};

/** Deletes both schedules of the home: its Wi-Fi is always on, and never quiet. */
export const clearAllHealth = async (network: NetworkRecord) => {
  await demandWriting(network);
  try {
    await setWifiTimes(network);
    show(network, WIFI_HOURS);
    if ((await getPowerIsOpen(network)).time) await setQuietTimes(network);
    show(network, QUIET_HOURS);
  } catch (error) {
    if (error instanceof Unanswered) throw error;
    console.log('the times of the Wi-Fi could not be cleared', error);
    throw new Error(sentences(I18n.t('healtMode.clearNo'), reasonOf(error)));
  }
};
