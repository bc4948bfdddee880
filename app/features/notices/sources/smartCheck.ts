/*
 * Offers a notice about the network's last check for risks, if that check is finished and recent.
 * Opening the notice leads to the check's page. Deleting it stores the check's creation time on
 * the network's record, where the next reading finds it.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getDiagnosisNetworkLastState } from '#/features/diagnostics';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { addNoticeRemoteHandler, expireCurrentNotices } from '../registry/networkNotices';
import { isOfLastDay } from './lastDay';

export const SMART_CHECK_NOTICE_MODULE = 'SmartCheckModule';
const SMART_CHECK_WARN_TYPE = 1000008;

/** Reports that the network was checked for risks. */
addNoticeRemoteHandler(async (network) => {
  const lastCheck = await ensureSuccess(
    callInTenant(network, () => getDiagnosisNetworkLastState(network.nimboGroupId)),
  );
  const { state, createTime, networkDiagnosisId } = lastCheck;
  if (state !== 'FINISH' || !isOfLastDay(createTime)) return [];
  // Only the check with the stored time stays hidden. A later one has another `createTime` and
  // shows again.
  if (network.closeSmartCheckNoticeTimestamp === createTime) return [];
  return [
    {
      data: {
        warnType: SMART_CHECK_WARN_TYPE,
        warnLevel: 'NORMAL',
        fenglei: 'notice',
        createTime,
        networkDiagnosisId,
        warnTypeDesc: I18n.t('notice.smartCheckNoticeTitle'),
        warnLog: I18n.t('notice.smartCheckNoticeContent'),
        solution: I18n.t('notice.smartCheckNoticeSolution'),
      },
      navigateFunc: async () => {
        navigate('SmartCheckIndex', { network, fromNimbo: true });
        expireCurrentNotices(SMART_CHECK_NOTICE_MODULE);
      },
      delFuncLocal: async () => {
        // The time is stored before the notices expire, so that a reading after that already finds
        // it and leaves the check out.
        await keepOnRecord(network, { closeSmartCheckNoticeTimestamp: createTime }, true);
        expireCurrentNotices(SMART_CHECK_NOTICE_MODULE);
      },
    },
  ];
}, SMART_CHECK_NOTICE_MODULE);
