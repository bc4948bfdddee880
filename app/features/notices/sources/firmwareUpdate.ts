/*
 * Registers a remote source that offers a firmware upgrade when the check answers `NEEDUPDATE`. An
 * `ERROR` throws, and other states mean there is nothing to offer. Tapping the notice runs
 * `upgrade`, which shows the app as busy meanwhile.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { checkUpdate, deviceUpgradeProcess } from '#/features/upgrade';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { addNoticeRemoteHandler, expireCurrentNotices, foundAt } from '../registry/networkNotices';

export const UPGRADE_NOTICE_MODULE = 'UpgradeModule';
const UPGRADE_WARN_TYPE = 1000001;

const upgrade = async (network: NetworkRecord) => {
  store.dispatch(appActions.setFetching(true));
  // `finally` ends the busy state and expires the notice even if the upgrade fails. The error
  // still reaches the caller.
  try {
    await deviceUpgradeProcess(undefined, network, true);
  } finally {
    store.dispatch(appActions.setFetching(false));
    expireCurrentNotices(UPGRADE_NOTICE_MODULE);
  }
};

addNoticeRemoteHandler(async (network) => {
  const state = await checkUpdate(network);
  if (state.status === 'ERROR') throw new Error(state.msg);
  if (state.status !== 'NEEDUPDATE') return [];
  // `state` is spread first in `data`, so the notice's own fields win over fields of the same
  // name.
  return [
    {
      data: {
        ...state,
        warnType: UPGRADE_WARN_TYPE,
        warnLevel: 'NORMAL',
        fenglei: 'notice',
        createTime: foundAt(),
        warnTypeDesc: I18n.t('notice.updateNoticeTitle'),
        warnLog: I18n.t('notice.updateNoticeContent'),
        solution: I18n.t('notice.updateNoticeSolution'),
      },
      navigateFunc: () => upgrade(network),
    },
  ];
}, UPGRADE_NOTICE_MODULE);
