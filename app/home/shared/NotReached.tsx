import { Empty } from '#/components/screen/Empty';
import { I18n } from '#/core/text/I18n';
import { onDeleteItem } from '#/features/projectHome';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isMaybeForeign } from '../project/homes/readHomes';
import { openLineAtHome } from './openLine';

/** A home that was set up on this phone, and that the cloud has never seen. */
export const NotReached = ({ home }: { home: NetworkRecord }) => {
  const t = I18n.t;
  const { networkName: name, syncErrorMsg: reason } = home;
  if (isMaybeForeign(home)) {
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
      onAction={() => void openLineAtHome(home)}
    />
  );
};
