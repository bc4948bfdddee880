/*
 * Renders a titled group of rows, each of which opens one page by its route name. It takes no
 * props: the type of the team in the user's membership decides whether the `PartnerMng` row
 * appears.
 */
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Provider } from '#/core/helpers/roles';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useMembership } from '../membership';

/** What the partner programme offers to companies abroad. */
export function PartnerLinks() {
  const t = I18n.t;
  // Without a team the comparison is with undefined and gives false, so a user who has no company
  // doesn't get that row.
  const isDistributor = useMembership().team?.teamType === Provider;
  return (
    <Rows title={t('Partner.title')}>
      <Row title={t('Partner.registerTitle')} icon="check-decagram" onPress={() => navigate('PartnerRegister')} />
      {isDistributor ? (
        <Row title={t('Partner.registeredMng')} icon="mystaff" onPress={() => navigate('PartnerMng')} />
      ) : null}
      <Row title={t('Partner.bindSalesTitle')} icon="account" onPress={() => navigate('BindSales')} />
      <Row title={t('Partner.subAccounts')} icon="account-multiple" onPress={() => navigate('StaffListIntl')} />
      <Row title={t('Workshop.couponList')} icon="youhuiquan" onPress={() => navigate('CouponList')} />
    </Rows>
  );
}
