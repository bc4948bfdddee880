import { Employee } from '#/core/helpers/roles';
import { I18n } from '#/core/text/I18n';
import { useKnowsMembership, useMembership } from '../membership';
import { companyLabel } from '../roleLabels';
import { CompanyEntryRow } from './CompanyEntryRow';

/** The user's company by its name, or the way to one. */
export function CompanyEntryCard() {
  const t = I18n.t;
  const { team = {}, teamMember = {} } = useMembership();
  const isKnown = useKnowsMembership();
  // The company's page reads what isn't known yet.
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
