/*
 * Registers a remote source that yields one notice while a synchronised network is at most a day
 * old and its notice hasn't been closed. Opening the report expires the notice but leaves the
 * network's record alone, so it can come back. Deleting it sets a flag on the record that `isDue`
 * checks.
 */
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { mayOnlyLook } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { addNoticeRemoteHandler, expireCurrentNotices } from '../registry/networkNotices';
import { isOfLastDay } from './lastDay';

export const DELIVER_REPORT_NOTICE_MODULE = 'DeliverReportModule';
const REPORT_WARN_TYPE = 1000009;

const isDue = ({ syncNimboStatus, createTime, isCloseDeliverReportNotice }: NetworkRecord) =>
  syncNimboStatus === 'SYNCOK' && isOfLastDay(createTime) && !isCloseDeliverReportNotice;

/** Offers a report for the owner of a network that was set up within the last day. */
addNoticeRemoteHandler(async (network) => {
  // `isDue` needs just the record, so it goes first and spares other networks the wait for the
  // rights check.
  if (!isDue(network) || (await mayOnlyLook(network))) return [];
  return [
    {
      data: {
        warnType: REPORT_WARN_TYPE,
        warnLevel: 'NORMAL',
        fenglei: 'lucky',
        warnTypeDesc: I18n.t('notice.deliverReportNoticeTitle'),
        warnLog: I18n.t('notice.deliverReportNoticeContent'),
        solution: I18n.t('notice.deliverReportNoticeTitleSolution'),
      },
      navigateFunc: async () => {
        navigate('DeliveryReportIndex', { network, fromNimbo: true });
        expireCurrentNotices(DELIVER_REPORT_NOTICE_MODULE);
      },
      // The flag has to be stored before the notices expire, or a new read could still find the
      // report due. If storing fails, they don't expire.
      delFuncLocal: async () => {
        await keepOnRecord(network, { isCloseDeliverReportNotice: true }, true);
        expireCurrentNotices(DELIVER_REPORT_NOTICE_MODULE);
      },
    },
  ];
}, DELIVER_REPORT_NOTICE_MODULE);
