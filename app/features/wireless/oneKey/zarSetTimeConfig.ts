import { ensureSuccess, sayNothingSent } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setZarTime, type ZarSchedule } from '#/services/cloud/optimisation';
import { callInTenant } from '#/services/cloud/tenants';
import { setKestroZarTime } from '#/services/device/zar';
import { askMainDevice } from './readZar';
import { DEFAULT_TIME, DEFAULT_WEEK, readSchedule, type Schedule } from './zarStatus';

/**
 * Sets when the network optimises its Wi-Fi each week, or switches that off. `fromNimbo`: through the cloud, not at the
 * main device. Never throws: `code` is 0 on success.
 */
export const zarSetTimeConfig = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  { enable = false, week = DEFAULT_WEEK, time = DEFAULT_TIME }: Partial<Schedule>,
): Promise<{ code: number; msg: string; isUnanswered?: true }> => {
  if (!fromNimbo) {
    const { code, isUnanswered } = await askMainDevice(network, (sid, host) =>
      setKestroZarTime(sid, { enable: enable ? '1' : '0', week: `${week}`, time }, host),
    );
    return { code, msg: code ? I18n.t('zarMgr.setTimeFail') : '', isUnanswered };
  }
  const { nimboGroupId, mainDeviceSn = '' } = network;
  const record: ZarSchedule = { enable: enable ? 1 : 0, week, time };
  const reply = await callInTenant(network, () => setZarTime(nimboGroupId, mainDeviceSn, record));
  const { success, code, msg, isUnanswered } = reply;
  return success ? { code: 0, msg: '' } : { code: code || -1, msg: msg || I18n.t('zarMgr.setTimeFail'), isUnanswered };
};

/**
 * Changes when the network optimises its Wi-Fi each week. Sets only what the user changed since `seenSchedule`, and
 * returns the whole schedule. Throws if it can't be read or set.
 */
export const changeSchedule = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  seenSchedule: Schedule,
  wantedSchedule: Schedule,
): Promise<Schedule> => {
  if (fromNimbo) await demandWriting(network);
  const currentSchedule = await readSchedule(network, fromNimbo).catch(sayNothingSent);
  const nextSchedule = { ...currentSchedule, ...changedIn(wantedSchedule, seenSchedule) };
  await makeChange(
    () => ensureSuccess(zarSetTimeConfig(network, fromNimbo, nextSchedule)),
    async () => CompareTwoObj(await readSchedule(network, fromNimbo), nextSchedule),
  );
  return nextSchedule;
};
