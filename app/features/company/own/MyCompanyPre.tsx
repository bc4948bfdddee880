import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import { SignIn } from '#/components/screen/SignedIn';
import { Employee } from '#/core/helpers/roles';
import type { ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { hasCompanyRole, useMembership } from '../membership';
import { _identitySaleName } from '../roleLabels';
import { CompanyEntryRow } from './CompanyEntryRow';
import type { Counter } from './counters';
import { ProviderCounterPanel } from './ProviderCounterPanel';

/**
 * Shows a row that leads to the user's company, or lets him create one, and how many customers, staff and sales he has.
 * If no user is signed in, offers the login instead of the row. Members with an unknown role don't get the row.
 */
export default function MyCompanyPre({ route }: ScreenProps<'MyCompanyPre'>) {
  const t = I18n.t;
  useHeader({ title: route.params?.title ?? t('staffCompany.myTitle') });
  const isSignedIn = useSelector(({ app }: StoreState) => !!app.nimboAuth);
  const counters = useSelector(({ app }: StoreState): Counter[] | undefined => app.homeData?.userCenters?.list);
  const membership = useMembership();
  const { team, teamMember } = membership;
  const { rolesName, rolesFontBgColor } = _identitySaleName(team?.teamType);
  const isEmployee = teamMember?.teamRole === Employee;
  const texts = !teamMember?.teamId
    ? {}
    : ({
        navigateRoute: 'MyCompany',
        switchText: t(isEmployee ? 'staffCompany.companyMsg' : 'staffCompany.companyManage'),
        rightText: t(isEmployee ? 'staffCompany.review' : 'staffCompany.manage'),
      } as const);
  return (
    <Screen>
      {isSignedIn ? null : <SignIn />}
      {isSignedIn && (!teamMember?.teamId || hasCompanyRole(membership)) ? (
        <CompanyEntryRow badgeText={rolesName} rolesFontBgColor={rolesFontBgColor} {...texts} />
      ) : null}
      <ProviderCounterPanel provideList={counters} headTitle={t('staffCompany.myCompanyTitle')} />
    </Screen>
  );
}
