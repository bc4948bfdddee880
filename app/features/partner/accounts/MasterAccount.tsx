import { useHeader } from '#/components/header/useHeader';
import { SignedIn } from '#/components/screen/SignedIn';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { OwnStanding } from './OwnStanding';

/** Applies to become a sub-account of a partner's master account. Shows the outcome. */
export default function MasterAccount({ route }: ScreenProps<'serviceProviderIntl'>) {
  const { roleInfo, title } = route.params ?? {};
  useHeader({ title: title || I18n.t('Partner.companyManage') });
  return <SignedIn>{(account) => <OwnStanding account={account} roleInfo={roleInfo} />}</SignedIn>;
}
