import { useSelector } from 'react-redux';
import { LateNotice } from '#/components/screen/LateNotice';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';

/** The home is set up, but not in the cloud yet. `reason`: why the cloud has refused it. */
export const NotRegistered = ({ reason }: { reason?: string }) => {
  const isSignedIn = useSelector(({ app }: StoreState) => !!app.nimboAuth);
  const texts = isSignedIn
    ? [I18n.t('createNet.registeredLater'), reason && I18n.t('createNet.notRegistered', { reason })]
    : [I18n.t('createNet.registeredAfterLogin')];
  return <LateNotice text={texts.filter(Boolean).join('\n')} />;
};
