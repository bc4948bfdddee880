import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { askBefore } from '#/components/overlay/askBefore';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { Employee, Installer, Owner } from '#/core/helpers/roles';
import { toast } from '#/core/helpers/toast';
import { back, navigate, replace, type ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useCountryTitle } from '#/features/account';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { endMembership } from '../changeMembership';
import { useCreateCompany } from '../create/useCreateCompany';
import type { Id } from '../market';
import { getMembership, type Membership, useMembership, useReadMembership } from '../membership';
import { getCityName, regionTable } from '../regions/regionTable';
import { readStaff, useStaff } from '../staff/staff';
import { deleteSelf, deleteTeam } from '../teamCalls';

type Team = NonNullable<Membership['team']>;

const placeOf = ({ cityCode = '' }: Team): string => {
  const { provinceName, cityName } = getCityName(cityCode, regionTable);
  return provinceName && cityName ? `${provinceName} | ${cityName}` : '';
};

/** Shows the company's country and phone number, in the international edition. */
function CountryAndPhone({ cityCode = '', companyPhone }: Team) {
  const country = useCountryTitle(`${cityCode}`);
  return (
    <Text style={type.note}>
      {companyPhone ? `${country} | ${labelled(I18n.t('staffCompany.companyPhone'), companyPhone)}` : country}
    </Text>
  );
}

/**
 * The page of the user's company. It leads to the staff and partners; the owner can hand the company over or dissolve
 * it, others can leave it. Users without a company can create one.
 */
export default function MyCompany({ route }: ScreenProps<'MyCompany'>) {
  const t = I18n.t;
  useHeader({ title: route.params?.title || t('staffCompany.myCompanyTitle') });
  const { teamMember } = useMembership();
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  // It may have changed elsewhere. Until it is read, the page shows the stored one.
  const membership = useReadMembership(account);
  // Not in `Company`, which disappears as soon as the membership has ended.
  const leaving = useWrite(endMembership, [], (msg) => {
    back(route);
    if (msg) toast.showCenterTips(msg, 2000);
  });
  const creation = useCreateCompany(replace);
  if (teamMember?.teamId) {
    const { error, refetch } = membership;
    const notice = error ? <StaleNotice error={error} onRetry={refetch} /> : null;
    return <Company notice={notice} leave={leaving.run} isLeaving={leaving.isBusy} />;
  }
  return (
    <Screen>
      <Reading query={membership}>
        {(currentMembership) =>
          // The page is closing.
          currentMembership.teamMember?.teamId ? null : (
            <Empty
              icon="dalou"
              title={t('staffCompany.noCompany')}
              text={t('staffCompany.noCompanyText')}
              action={t('staffCompany.buildCompanyTitle')}
              isBusy={creation.isBusy}
              onAction={creation.run}
            />
          )
        }
      </Reading>
    </Screen>
  );
}

/** Ends the membership in the company that the user sees. `leave`: the request that ends it. */
type Leave = (teamId: Id, leave: () => Promise<CloudResult>) => void;
type LeaveProps = { teamId: Id; leave: Leave };

type CompanyProps = { notice: ReactNode; leave: Leave; isLeaving: boolean };

/** Shows the user's company, with the rows that his role in it allows. `leave` ends his membership. */
function Company({ notice, leave, isLeaving }: CompanyProps) {
  const t = I18n.t;
  const { team = {}, teamMember = {} } = useMembership();
  const { teamId = '' } = teamMember;
  const mayHaveProvider = useSelector(({ app }: StoreState) => !!app.providerPermission);
  const isOwner = teamMember.teamRole === Owner;
  const isEmployee = teamMember.teamRole === Employee;
  const staff = useStaff();

  const edit = () =>
    navigate('StaffCompanyCreate', {
      title: t('staffCompany.myCompanyTitle'),
      teamId: getMembership().teamMember?.teamId ?? '',
    });
  return (
    <Screen>
      {notice}
      <Rows>
        <Row
          title={<Text style={type.title}>{team.teamName}</Text>}
          note={Constant.isIntlVersion() ? <CountryAndPhone {...team} /> : placeOf(team)}
          onPress={isEmployee ? undefined : edit}
        />
      </Rows>
      <Rows>
        <Row
          icon="mystaff"
          title={t(isEmployee ? 'staffCompany.staffList' : 'staffCompany.staffManage')}
          value={staff.data?.length === 0 ? t('staffCompany.createStaffTips') : undefined}
          onPress={() => navigate('StaffList', { title: t('staffCompany.staffList') })}
        />
        {mayHaveProvider ? (
          <Row
            icon="shangyemendian"
            title={t('staffCompany.preStaff')}
            onPress={() => navigate(Constant.isIntlVersion() ? 'serviceProviderIntl2' : 'serviceProvider')}
          />
        ) : null}
        {isOwner && team.teamType === Installer ? (
          <Row
            icon="check-decagram"
            title={t('staffCompany.salesAuth')}
            onPress={() => navigate('SalesAuth', { teamMembers: getMembership() })}
          />
        ) : null}
      </Rows>
      {isOwner ? <OwnerRows {...{ teamId, leave }} /> : <LeaveRow {...{ teamId, leave }} />}
      <LoadingModal visible={isLeaving} txt={t('common.pleaseWait2')} />
    </Screen>
  );
}

const spinner = <ActivityIndicator size="small" />;

/**
 * Two rows for the company's owner: one hands it over, the other dissolves it after a question. Both first read who is
 * in the company now.
 */
function OwnerRows({ teamId, leave }: LeaveProps) {
  const t = I18n.t;
  const handingOver = useWrite(readStaff, [], (list) => {
    if (list.some(({ teamRole }) => teamRole !== Owner)) {
      navigate('StaffListRemove', { title: t('staffCompany.removeTitle') });
    } else tell('staffCompany.noStaffTips', t('staffCompany.inviteFirst'));
  });
  const dissolveCompany = () => leave(teamId, () => deleteTeam(teamId));
  const dissolving = useWrite(readStaff, [], (list) => {
    // The owner himself is missing, so the cloud's record of the company is incomplete.
    if (!list.length) return tell('staffCompany.deleteCompany', t('staffCompany.deleteCompanyTips'));
    askBefore(
      {
        title: t('staffCompany.dissolveQuestion'),
        message: t('staffCompany.isSureDelete'),
        act: t('staffCompany.dissolve'),
      },
      dissolveCompany,
    );
  });
  return (
    <Rows>
      <Row
        title={t('staffCompany.removeTitle')}
        right={handingOver.isBusy ? spinner : undefined}
        onPress={() => {
          trackEvent(eventRecords.eamTransfer);
          handingOver.run();
        }}
      />
      <Row
        title={t('staffCompany.deleteCompany')}
        danger
        arrow={false}
        right={dissolving.isBusy ? spinner : undefined}
        onPress={() => dissolving.run()}
      />
    </Rows>
  );
}

/** Lets a member who is not the owner leave the company. */
function LeaveRow({ teamId, leave }: LeaveProps) {
  const t = I18n.t;
  const askToLeave = () =>
    askBefore(
      {
        title: t('staffCompany.leaveQuestion'),
        message: t('staffCompany.endCompanyTips'),
        act: t('staffCompany.leave'),
      },
      () => leave(teamId, deleteSelf),
    );
  return (
    <Rows>
      <Row title={t('staffCompany.endCompany')} danger arrow={false} onPress={askToLeave} />
    </Rows>
  );
}
