import { useHeader } from '#/components/header/useHeader';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/components/screen/SignedIn';
import { Provider } from '#/core/helpers/roles';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useMembership } from '#/features/company';
import { type PartnerRoleInfo, readRole } from '../accounts/partnerCalls';
import { isMaster } from '../accounts/subAccounts';
import { type PartnerApplication, readApplication } from './register/application';

const stateOf = ({ stepName }: PartnerApplication) => {
  if (stepName === 'Application') return 'Partner.sentBack';
  return stepName === 'End' ? 'Partner.Certified' : 'Partner.reviewing';
};

const accountsOf = (role: PartnerRoleInfo) => {
  if (isMaster(role)) return 'Partner.subAccounts';
  return role.role === 'subaccountrole' ? 'Partner.subAccount' : 'Partner.becomeSubAccount';
};

/**
 * Rows that lead to the user's application for the partner programme, the accounts that belong to his, and his contact
 * at the distributor. A user without a role isn't in the programme yet, so he can apply. Only a partner has a
 * `documentId`, and with it a contact.
 */
function PagesForRole({ role, application }: { role: PartnerRoleInfo; application: PartnerApplication }) {
  const t = I18n.t;
  const accounts = t(accountsOf(role));
  return (
    <Rows title={role.role ? role.companyName : undefined}>
      {application.stepName || !role.role ? (
        <Row
          title={t(application.stepName ? 'Partner.application' : 'Partner.registerTitle')}
          value={application.stepName && t(stateOf(application))}
          icon="check-decagram"
          onPress={() => navigate('PartnerRegister')}
        />
      ) : null}
      <Row title={accounts} icon="account-multiple" onPress={() => navigate('StaffListIntl', { title: accounts })} />
      {isMaster(role) ? (
        <Row
          title={t('Partner.becomeSubAccount')}
          icon="domain"
          onPress={() => navigate('serviceProviderIntl', { roleInfo: role, title: t('Partner.becomeSubAccount') })}
        />
      ) : null}
      {role.documentId ? (
        <Row
          title={t('Partner.bindSalesTitle')}
          value={role.vadSaleName}
          icon="account"
          onPress={() => navigate('BindSales')}
        />
      ) : null}
    </Rows>
  );
}

/**
 * The page of the partner programme, with rows that lead to its parts. Distributors also manage their partners here.
 */
function Programme({ account }: { account: string }) {
  const t = I18n.t;
  const isDistributor = useMembership().team?.teamType === Provider;
  const query = useRead(['partner programme', account], async () => {
    const [role, application] = await Promise.all([readRole(), readApplication(account)]);
    return { role, application };
  });
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
      <Reading query={query}>{(standing) => <PagesForRole {...standing} />}</Reading>
      <Rows>
        {isDistributor ? (
          <Row title={t('Partner.registeredMng')} icon="mystaff" onPress={() => navigate('PartnerMng')} />
        ) : null}
        <Row title={t('Workshop.couponList')} icon="youhuiquan" onPress={() => navigate('CouponList')} />
      </Rows>
    </Screen>
  );
}

/** Leads to all pages of the partner programme. */
export default function PartnerProgramme() {
  useHeader({ title: I18n.t('Partner.title') });
  return <SignedIn>{(account) => <Programme account={account} />}</SignedIn>;
}
