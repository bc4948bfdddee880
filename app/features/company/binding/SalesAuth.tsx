import { useHeader } from '#/components/header/useHeader';
import { Constant } from '#/core/constants/Constant';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ApprovalPage } from './ApprovalPage';
import { recognitionRequest } from './relations';

/**
 * A page where the user asks for his company to be recognised as a distributor, or sees the request that he has sent.
 */
export default function SalesAuth({ route }: ScreenProps<'SalesAuth'>) {
  const t = I18n.t;
  useHeader({
    title: route.params?.title || t('staffCompany.salesAuth'),
    right: Constant.isIntlVersion()
      ? { icon: 'yiwenshuoming', label: t('staffCompany.aboutAuth'), onPress: () => navigate('SalesAuthHelp') }
      : undefined,
  });
  return (
    <ApprovalPage
      route={route}
      kind={recognitionRequest}
      placeholder={t('staffCompany.inputPhoneTip2')}
      emptyFault={t('staffCompany.inputPhoneTip1')}
      successText={t('staffCompany.authSuccessTip')}
    />
  );
}
