import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { askName } from '#/components/overlay/askName';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { changeMembership } from '../changeMembership';
import { useCreateCompany } from '../create/useCreateCompany';
import { readMembership, useKnowsMembership, useMembership } from '../membership';
import { _identityName, companyLabel } from '../roleLabels';
import { PersonCard } from '../staff/PersonCard';
import { givenName, STAFF } from '../staff/staff';
import { updateTeamMemberSelf } from '../teamCalls';
import { PartnerLinks } from './PartnerLinks';
import { SignedOut } from './SignedOut';

const checkName = (name: string) => (name && name.length <= 64 ? '' : I18n.t('staffCompany.nameLimit'));

/** Who the user is, for himself and for the people of his company. */
export default function UserCenterDetail({ route }: ScreenProps<'UserCenterDetail'>) {
  const t = I18n.t;
  useHeader({ title: route.params?.title || t('staffCompany.userTitle') });
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  useRead(['company membership', account], readMembership);
  const { team = {}, teamMember = {} } = useMembership();
  const { teamRole, teamId } = teamMember;
  const name = givenName(teamMember.fullName);
  const isKnown = useKnowsMembership();
  const naming = useWrite(
    (fullName: string) =>
      changeMembership(
        () => updateTeamMemberSelf(fullName),
        (now) => now.teamMember?.fullName === fullName,
      ),
    [STAFF],
    (msg) => toast.showCenterTips(msg || t('staffCompany.nameSaved'), 2000),
  );
  const creation = useCreateCompany();
  if (!account) {
    return (
      <Screen>
        <SignedOut />
      </Screen>
    );
  }
  const rename = () =>
    askName({ title: t('staffCompany.staffNameTips'), name, check: checkName, onConfirm: naming.run });
  return (
    <Screen>
      <PersonCard name={name || account} note={_identityName(teamRole)} />
      <Rows>
        <Row
          title={t('staffCompany.name')}
          value={name || t('staffCompany.addName')}
          disabled={naming.isBusy}
          onPress={rename}
        />
        <Row title={t('staffCompany.staffAccount')} value={account} />
      </Rows>
      <Rows title={t('staffCompany.myCompanyTitle')}>
        {teamId || !isKnown ? (
          <Row
            title={team.teamName || t('staffCompany.companyManage')}
            note={companyLabel(team).rolesName}
            onPress={() => navigate('MyCompany', { title: '' })}
          />
        ) : (
          <Row
            title={t('staffCompany.noCompany')}
            value={t('staffCompany.clickBuild')}
            disabled={creation.isBusy}
            onPress={creation.run}
          />
        )}
      </Rows>
      {Constant.isIntlVersion() ? <PartnerLinks /> : null}
    </Screen>
  );
}
