import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setZarTime } from '#/services/cloud/optimisation';
import { callInTenant } from '#/services/cloud/tenants';
import { setKestroZarTime } from '#/services/device/zar';
import { askMainDevice } from './readZar';
import { DEFAULT_TIME, DEFAULT_WEEK } from './zarStatus';

/** `week` is a day, from 1 for Monday; `time` is "HH:mm" by the network's own clock. */
export type Schedule = { enable: boolean; week: number; time: string };

/** Has the network optimise itself once a week, or no more. Never fails: `code` is 0 when it will. */
export const zarSetTimeConfig = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  { enable = false, week = DEFAULT_WEEK, time = DEFAULT_TIME }: Partial<Schedule>,
): Promise<{ code: number; msg: string }> => {
  if (!fromNimbo) {
    const { code } = await askMainDevice(network, (sid, host) =>
      setKestroZarTime(sid, { enable: enable ? '1' : '0', week: `${week}`, time }, host),
    );
    return { code, msg: code ? I18n.t('zarMgr.setTimeFail') : '' };
  }
  const { nimboGroupId, mainDeviceSn = '' } = network;
  const record = { enable: enable ? 1 : 0, week, time } as const;
  const { success, code, msg } = await callInTenant(network, () => setZarTime(nimboGroupId, mainDeviceSn, record));
  return success ? { code: 0, msg: '' } : { code: code || -1, msg: msg || I18n.t('zarMgr.setTimeFail') };
};
