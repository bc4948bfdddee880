import { Empty } from '#/components/screen/Empty';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { openLineAtHome } from './openLine';

/** A home that was set up on this phone, and that the cloud has never seen. */
export const NotReached = ({ home }: { home: NetworkRecord }) => {
  const t = I18n.t;
  const { networkName: name, syncErrorMsg: reason } = home;
  return (
    <Empty
      icon="cloud-off-outline"
      title={t('home.notReached', { name })}
      text={reason ? t('createNet.notRegistered', { reason }) : t('home.notReachedText')}
      action={t('baseScene.networkType')}
      onAction={() => void openLineAtHome(home)}
    />
  );
};
