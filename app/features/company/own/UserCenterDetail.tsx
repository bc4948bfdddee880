/*
 * Shows the signed-in user's own details and lets him change his name. `SignedIn` supplies the
 * account, with which `Details` starts a reading of the membership; what it draws comes from
 * `useMembership`. The new name goes from the prompt to `renameSelf`, and a toast reports the
 * outcome.
 */
import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/components/screen/SignedIn';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { renameSelf } from '../changeMembership';
import { useKnowsMembership, useMembership, useReadMembership } from '../membership';
import { _identityName } from '../roleLabels';
import { PersonCard } from '../staff/PersonCard';
import { givenName, STAFF_KEY } from '../staff/staff';
import { askStaffName } from './askStaffName';
import { CompanyEntryCard } from './CompanyEntryCard';

/** The user's name, account and company. */
export default function UserCenterDetail({ route }: ScreenProps<'UserCenterDetail'>) {
  useHeader({ title: route.params?.title || I18n.t('staffCompany.userTitle') });
  // `Details` is a component of its own, so its hooks run only where there is an account to pass.
  return <SignedIn>{(account) => <Details account={account} />}</SignedIn>;
}

/** Shows the user's name, which he can change, his account and his company. */
function Details({ account }: { account: string }) {
  const t = I18n.t;
  // The returned query is ignored, so a failed reading shows no notice here and the page keeps to
  // the membership that `useMembership` gives.
  useReadMembership(account);
  const { teamMember = {} } = useMembership();
  // A missing `teamId` alone could also mean that the membership isn't known yet; the row for
  // joining a company would then appear to a member.
  const isAlone = useKnowsMembership() && !teamMember.teamId;
  // May be empty: the card then shows the account instead, and the row below invites the user to
  // add a name.
  const name = givenName(teamMember.fullName);
  const naming = useWrite(renameSelf, [STAFF_KEY], (msg) =>
    toast.showCenterTips(msg || t('staffCompany.nameSaved'), 2000),
  );
  const rename = () => askStaffName(name, naming.run);
  return (
    <Screen>
      <PersonCard name={name || account} note={_identityName(teamMember.teamRole)} />
      <Rows>
        <Row
          title={t('staffCompany.name')}
          value={name || t('staffCompany.addName')}
          disabled={naming.isBusy}
          onPress={rename}
        />
        <Row title={t('staffCompany.staffAccount')} value={account} />
      </Rows>
      <CompanyEntryCard />
      {isAlone && Constant.isIntlVersion() ? (
        <Rows>
          <Row title={t('Partner.companyManage')} onPress={() => navigate('JoinCompany')} />
        </Rows>
      ) : null}
    </Screen>
  );
}
