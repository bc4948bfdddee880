import { useNavigation, useRoute } from '@react-navigation/native';
import { type StackEntry, stackEntries } from '#/components/header/StackOptions';
import { useHeader } from '#/components/header/useHeader';
import { ServicedPage, type ServicedPageRef } from '#/components/web/ServicedPage';
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { I18n } from '#/core/text/I18n';
import { withFields } from '#/services/cloud/pageSession';
import { useWebBack } from './useWebBack';

type Params = { title?: string; headRightOptions?: StackEntry[]; showLeftButton?: boolean };

const pageAddress = () => {
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  const { userFlag, account } = nimboAuth ?? {};
  return withFields(`${Urls.nimbo4}/admin/config/productIndexV3`, { staId, userFlag, account });
};

/** The product library of the cloud. Its page asks for logins, for sharing and for spreadsheets. */
export default function ProductIntroduction() {
  const navigation = useNavigation();
  const { title, headRightOptions, showLeftButton = true } = (useRoute().params ?? {}) as Params;
  const { view, onBack } = useWebBack<ServicedPageRef>();
  useHeader({
    title: title || I18n.t('home.selectProj'),
    onBack,
    noBack: !showLeftButton,
    right: stackEntries(headRightOptions),
  });
  return (
    <ServicedPage
      ref={view}
      uri={pageAddress()}
      navigation={navigation}
      onHideBack={() => navigation.setParams({ showLeftButton: false } as never)}
    />
  );
}
