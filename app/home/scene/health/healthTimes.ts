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

/** 0: when the Wi-Fi is on; 1: when its radios are quiet. */
export type SetType = 0 | 1;

export const healthKey = ({ lnid }: NetworkRecord) => ['health', lnid];

const readers = { 0: getWitiTimeIsOpen, 1: getPowerIsOpen };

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

export const isSame = (a?: WeekSchedule, b?: WeekSchedule) => isObjectContained(a, b) && isObjectContained(b, a);

/** Gives every SSID of the network these times, or none. */
const setWifiTimes = (network: NetworkRecord, time?: WeekSchedule) => {
  const tmngt = time
    ? { tmngtName: 'SELF_DEFINED', tmmode: 'def', ssidTmngInfo: time }
    : { tmngtName: '', tmmode: 'all', ssidTmngInfo: null };
  // SSIDs with a named schedule have the mode "def" but no times.
  const isSet = (ssid: HealthSsid) => (ssid.tmngt?.tmmode === 'def') === !!time && isSame(time, weekScheduleOf(ssid));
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

const setQuietTimes = async (network: NetworkRecord, time?: WeekSchedule) => {
  const config = time ? { enable: true, tmngtName: '', tmngInfo: time } : neverQuiet;
  const isSet = async () => isSame(time, (await getPowerIsOpen(network)).time);
  await makeChange(() => ensureSuccess(setHealthyConfig(network, config)), isSet);
};

const writers = { 0: setWifiTimes, 1: setQuietTimes };

/**
 * Sets the home's times. Without any, the Wi-Fi is always on, or never quiet. Throws if another user has changed them since
 * `known`. `tried` collects what the form has sent, because that may have arrived without an answer.
 */
export const setHealthTimes = async (
  network: NetworkRecord,
  setType: SetType,
  time?: WeekSchedule,
  known?: { time?: WeekSchedule },
  tried: (WeekSchedule | undefined)[] = [],
) => {
  await demandWriting(network);
  const current = known && (await readers[setType](network));
  if (!current || !isSame(current.time, time)) {
    const isOwn = [known?.time, ...tried].some((one) => isSame(current?.time, one));
    if (!isOwn) throw new Error(I18n.t('healtMode.changed'));
    tried.push(time);
    await writers[setType](network, time);
  }
  show(network, setType, time);
};

/** Ends both schedules. */
export const clearAllHealth = async (network: NetworkRecord) => {
  await demandWriting(network);
  try {
    await setWifiTimes(network);
    show(network, 0);
    if ((await getPowerIsOpen(network)).time) await setQuietTimes(network);
    show(network, 1);
  } catch (error) {
    if (error instanceof Unanswered) throw error;
    console.log('the times of the Wi-Fi could not be cleared', error);
    throw new Error(sentences(I18n.t('healtMode.clearNo'), reasonOf(error)));
  }
};
