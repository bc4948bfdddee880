import { Empty } from '#/components/screen/Empty';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { onDeleteItem } from '#/features/projectHome';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { holderOf } from './holderOf';
import { openInternetSettings } from './openInternetSettings';

/** While the cloud is busy, it may not name the owner. */
const RETRY_INTERVAL_MS = 60000;

/**
 * Shown for a home that is on this phone but not in the cloud. If its router belongs to another account, offers to
 * remove the home, otherwise to open its Internet settings.
 */
export const NotReached = ({ home }: { home: NetworkRecord }) => {
  const t = I18n.t;
  const { lnid, networkName: name, syncNimboStatus, syncErrorMsg: reason, mainDeviceSn = '' } = home;
  const isRefused = syncNimboStatus === 'SYNCERR';
  const { data } = useRead(
    ['holder', lnid, `${isRefused}`],
    async () => ({ holder: isRefused ? await holderOf(mainDeviceSn) : undefined }),
    isRefused ? RETRY_INTERVAL_MS : undefined,
  );
  if (data?.holder !== undefined) {
    return (
      <Empty
        icon="alert-circle-outline"
        title={t('home.notAdded', { name })}
        text={[
          t('createNet.notRegistered', { reason }),
          t('createNet.familyRouter', { share: t('netShare.shareTitle') }),
        ].join('\n')}
        action={t('homeEdit.remove')}
        onAction={() => onDeleteItem(home)}
      />
    );
  }
  return (
    <Empty
      icon="cloud-off-outline"
      title={t('home.notReached', { name })}
      text={reason ? t('createNet.notRegistered', { reason }) : t('home.notReachedText')}
      action={t('baseScene.networkType')}
      onAction={() => void openInternetSettings(home)}
    />
  );
};
