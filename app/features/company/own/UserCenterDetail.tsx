import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { askName } from '#/components/overlay/askName';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { changeMembership } from '../changeMembership';
import { readMembership, useKnowsMembership, useMembership } from '../membership';
import { _identityName, _identitySaleName, _identitySaleNameIntl } from '../roleLabels';
import { givenName, STAFF } from '../staff/staff';
import { updateTeamMemberSelf } from '../teamCalls';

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
  const { rolesName } = Constant.isIntlVersion()
    ? _identitySaleNameIntl(team.teamType, team.providerLevel)
    : _identitySaleName(team.teamType);
  const naming = useWrite(
    (fullName: string) =>
      changeMembership(
        () => updateTeamMemberSelf(fullName),
        (now) => now.teamMember?.fullName === fullName,
      ),
    [STAFF],
    (msg) => toast.showCenterTips(msg || t('staffCompany.nameSaved'), 2000),
  );
  if (!account) {
    return (
      <Screen>
        <Empty
          icon="account"
          title={t('staffCompany.signedOut')}
          action={t('account.goLogin')}
          onAction={() => navigate('Login')}
        />
      </Screen>
    );
  }
  const rename = () =>
    askName({ title: t('staffCompany.staffNameTips'), name, check: checkName, onConfirm: naming.run });
  return (
    <Screen>
      <Card>
        <View style={styles.person}>
          <IconTile name="account" size={60} round />
          <View style={styles.words}>
            <Text style={type.title}>{name || account}</Text>
            {teamRole ? <Text style={styles.note}>{_identityName(teamRole)}</Text> : null}
          </View>
        </View>
      </Card>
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
            note={rolesName}
            onPress={() => navigate('MyCompany', { title: '' })}
          />
        ) : (
          <Row
            title={t('staffCompany.noCompany')}
            value={t('staffCompany.clickBuild')}
            onPress={() => navigate('StaffCompanyCreate', { title: '' })}
          />
        )}
      </Rows>
    </Screen>
  );
}

const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
  note: { ...type.text, color: Colors.text2 },
});
