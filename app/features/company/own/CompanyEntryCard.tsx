import { Employee } from '#/core/helpers/roles';
import { I18n } from '#/core/text/I18n';
import { useKnowsMembership, useMembership } from '../membership';
import { companyLabel } from '../roleLabels';
import { CompanyEntryRow } from './CompanyEntryRow';

/** A row that opens the page of the user's company or, if he has none, the form that creates one. */
export function CompanyEntryCard() {
  const t = I18n.t;
  const { team = {}, teamMember = {} } = useMembership();
  const isKnown = useKnowsMembership();
  // If the membership isn't known yet, the company's page reads it.
  if (isKnown && !teamMember.teamId) return <CompanyEntryRow />;
  const mayManage = isKnown && teamMember.teamRole !== Employee;
  const { rolesName, rolesFontBgColor } = companyLabel(team);
  return (
    <CompanyEntryRow
      navigateRoute="MyCompany"
      switchText={team.teamName}
      badgeText={rolesName}
      rolesFontBgColor={rolesFontBgColor}
      rightText={t(mayManage ? 'staffCompany.manage' : 'staffCompany.review')}
    />
  );
}
