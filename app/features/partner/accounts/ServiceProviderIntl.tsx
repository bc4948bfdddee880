import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { SignIn } from '../SignIn';
import { OwnStanding } from './OwnStanding';

/** The user asks to belong to a partner's master account, and sees what has come of it. */
export default function ServiceProviderIntl({ route }: ScreenProps<'serviceProviderIntl'>) {
  useHeader({ title: I18n.t('Partner.companyManage') });
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account);
  if (account) return <OwnStanding account={account} roleInfo={route.params?.roleInfo} />;
  return (
    <Screen>
      <SignIn />
    </Screen>
  );
}
