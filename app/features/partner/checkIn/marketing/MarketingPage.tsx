import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { backFromPage } from '#/components/web/backFromPage';
import { CommonWebView } from '#/components/web/CommonWebView';
import { Urls } from '#/core/constants/Urls';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getSession, withFields } from '#/services/cloud/pageSession';

const pages = {
  ActivityForGetAp: { title: 'marketing.activityDetails', path: '/admin/config/activity' },
  ActivityForGetApTictet: { title: 'marketing.couponCenter', path: '/admin/config/coupon' },
};

/** Shows the cloud's page with the present offers. */
export default function MarketingPage({ route }: ScreenProps<keyof typeof pages>) {
  const { title, path } = pages[route.name];
  useHeader({ title: I18n.t(title), onBack: backFromPage });
  const [webUrl] = useState(() => {
    const session = getSession();
    const { userFlag = session.userFlag, phone = session.account } = route.params ?? {};
    return withFields(Urls.nimbo4 + path, { userFlag, phone });
  });
  return (
    <CommonWebView webUrl={webUrl} _onMessage={({ nativeEvent }) => nativeEvent.data === 'close' && back(route)} />
  );
}
