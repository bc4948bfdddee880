import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { PublishModal } from '#/components/overlay/PublishModal';
import { Constant } from '#/core/constants/Constant';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getAppUserCenterHome } from '#/features/account';
import { searchNavigateHandler } from '#/features/search';
import { useTurn } from './useTurn';

type Notice = {
  noticeType?: string;
  title?: string;
  content?: string;
  linkText?: string;
  linkUrl?: string;
  openMode?: string;
  show?: boolean;
};

/**
 * Shows a notice from the cloud to all users, until the user puts it away or follows its link. `isFree`: nothing more
 * important has to be shown first.
 */
export function PublishedNotice({ isFree }: { isFree: boolean }) {
  const notice: Notice = useSelector(({ userCenter }: StoreState) => userCenter.publishContent) ?? {};
  // The domestic edition reads it with the banners of the user's own page.
  useEffect(() => {
    if (isFree && Constant.isIntlVersion()) void getAppUserCenterHome();
  }, [isFree]);
  const { noticeType, title, content, linkText, linkUrl, openMode, show } = notice;
  const isMyTurn = useTurn(isFree && !!show && !!(title || content));
  const putAway = () => store.dispatch(appActions.setPublishContent({ ...notice, show: false } satisfies Notice));
  const followLink = async () => {
    trackEvent(eventRecords.evClickActivityModal, { title, linkUrl });
    if (await searchNavigateHandler({ openMode, pageName: linkUrl, title })) putAway();
  };
  const link = { text: linkText || I18n.t('userCenterIntl.showDetail'), onPress: followLink };
  return (
    <PublishModal
      visible={isMyTurn}
      noticeType={noticeType}
      title={title}
      content={content?.split('\n')}
      buttons={[{ text: I18n.t('common.gotit'), onPress: putAway }, ...(linkUrl ? [link] : [])]}
    />
  );
}
