import { tell } from '#/components/overlay/tell';
import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { setUserProfile } from '#/core/telemetry/trackEvent';
import { nimbo4Get } from '#/services/cloud/transport';
import type { PageHost } from './PageHost';

type Reply = { code: number; msg?: string; share_times?: number; order_no?: number; total_share_times?: number };

const noShares = { hasShareResult: false, shareTimes: 0, totalShareTimes: 0, orderNo: 0 };

/**
 * Reads from the cloud how often the user has shared the application, and stores it in his profile. If that fails,
 * tells him and returns zeros.
 */
const readShareCount = async () => {
  const { account, userFlag = '' } = store.getState().app.nimboAuth ?? {};
  if (!account) return noShares;
  let reply: Reply;
  try {
    reply = await nimbo4Get<Reply>(Urls.nimbo4Path.countShare(account), {}, 10000);
  } catch (error) {
    reply = { code: -1, msg: (error as Error).message };
  }
  if (reply.code) {
    tell('components.getShareDataError', reply.msg);
    return noShares;
  }
  const { share_times: shareTimes = 0, total_share_times: totalShareTimes = 0, order_no: orderNo = 0 } = reply;
  setUserProfile(`${userFlag}_${account}_`, { shareAppCount: shareTimes, totalShareAppCount: totalShareTimes });
  return { hasShareResult: true, shareTimes, totalShareTimes, orderNo };
};

/** Tells the page how often the user has shared the application. */
export const getShareCount = async (host: PageHost) => host.tell({ type: 'shareCount', ...(await readShareCount()) });
