/*
 * Shows the product page in a web view that can change its own header: when the page asks to hide
 * the arrow, a route parameter is set, and the next render leaves the arrow out.
 */
import { stackEntries } from '#/components/header/stackEntries';
import { useHeader } from '#/components/header/useHeader';
import { ServicedPage, type ServicedPageRef } from '#/components/web/ServicedPage';
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { type ScreenProps, setParams } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { withFields } from '#/services/cloud/pageSession';
import { useWebBack } from './useWebBack';

const pageAddress = () => {
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  // Without a login both fields are undefined, and the address is still built.
  const { userFlag, account } = nimboAuth ?? {};
  return withFields(`${Urls.nimbo4}/admin/config/productIndexV3`, { staId, userFlag, account });
};

/** The cloud's product library. Its page asks for logins, sharing and spreadsheets. */
export default function ProductIntroduction({ route }: ScreenProps<'ProductIntroduction'>) {
  const { title, headRightOptions, showLeftButton = true } = route.params ?? {};
  const { view, onBack } = useWebBack<ServicedPageRef>();
  // An empty title is replaced as well as a missing one, hence `||` and not a default value.
  useHeader({
    title: title || I18n.t('home.selectProj'),
    onBack,
    noBack: !showLeftButton,
    right: stackEntries(headRightOptions),
  });
  return <ServicedPage ref={view} uri={pageAddress()} onHideBack={() => setParams(route, { showLeftButton: false })} />;
}
