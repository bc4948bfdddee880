/*
 * Registers a local source that reads the bridge pairs of a bridge project and makes one notice
 * for each bridge that reports a radar channel. Networks without bridge access yield no notices,
 * while a failed read throws.
 */
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { getWdsListInfo } from '#/services/device/bridges/bridgePairs';
import { isNamedBridge } from '#/services/device/bridges/bridgeRecords';
import { groupIdOf, type NoticeRecord } from '../registry/NoticeRecord';
import { addNoticeLocalHandler, expireCurrentNotices, foundAt } from '../registry/networkNotices';
import { bridgeOf } from './bridgeAccess';

const moduleName = 'BRIDGE_DFSWARN_LOCAL_MODULE';
const RADAR_WARN_TYPE = 1000089;

/** Reports bridges that had to change their channel because of a radar. */
addNoticeLocalHandler(async (network) => {
  const bridge = bridgeOf(network);
  if (!bridge) return [];
  const { wdsList, msg } = await getWdsListInfo(...bridge);
  if (!wdsList) throw new Error(msg);
  // `dch` may be missing or text: "52" gives 52 and is kept, while 0 and undefined, which parses
  // to NaN, fail the comparison.
  const movedBridges = wdsList
    .flatMap(({ list_pair }) => list_pair)
    .filter(({ dch }) => Number.parseInt(`${dch}`, 10) > 0);
  return movedBridges.map(({ sn, hostname, dch, dtm }): NoticeRecord => {
    const solution = I18n.t('notice.dsfWarnNoticeSolution');
    // A bridge without a name of its own is shown by its serial number, so that the text still
    // identifies it.
    const place = { hostname: isNamedBridge({ hostname }) ? hostname : sn, channel: dch, time: dtm };
    return {
      data: {
        warnType: RADAR_WARN_TYPE,
        warnLevel: 'MAJOR',
        fenglei: 'notice',
        createTime: foundAt(),
        fromNimbo: false,
        pinned: true,
        groupId: groupIdOf(network),
        solution,
        warnTypeDesc: I18n.t('notice.dfsWarntitle'),
        warnLog: I18n.t('notice.dsfWarnNoticeContent', place),
      },
      // There is no page to open, so a tap shows the advice for two seconds and expires this
      // source's notices.
      navigateFunc: async () => {
        toast.showCenterTips(solution, 2000);
        expireCurrentNotices(moduleName);
      },
    };
  });
}, moduleName);
