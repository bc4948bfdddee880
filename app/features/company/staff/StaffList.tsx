import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Employee } from '#/core/helpers/roles';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useMembership } from '../membership';
import { StaffRow } from './StaffRow';
import { useStaff } from './staff';

/** Lists the members of the company. A press opens a member's page. Managers and the owner can also invite others. */
export default function StaffList({ route }: ScreenProps<'StaffList'>) {
  const t = I18n.t;
  const { teamMember } = useMembership();
  useHeader({ title: route.params?.title || t('staffCompany.staffList') });
  const staff = useStaff();
  const invite = (
    <Button
      type="primary"
      onPress={() =>
        navigate('staffAdd', { title: t('staffCompany.addStaff'), getTeamList: () => void staff.refetch() })
      }
    >
      {t('staffCompany.addStaff')}
    </Button>
  );
  const hasMembers = !!staff.data?.length;
  return (
    <Screen scroll={!hasMembers} foot={teamMember?.teamId && teamMember.teamRole !== Employee ? invite : undefined}>
      <Reading
        query={staff}
        isEmpty={(list) => !list.length}
        empty={<Empty icon="mystaff" title={t('staffCompany.createStaffTips')} text={t('staffCompany.noStaffText')} />}
      >
        {(list) => (
          <LongRows
            data={list}
            keyExtractor={({ userId }) => `${userId}`}
            refreshing={staff.isRefetching}
            onRefresh={() => void staff.refetch()}
            renderRow={(item) => (
              <StaffRow
                item={item}
                onItemPressed={() => navigate('staffDetail', { item, title: t('staffCompany.staffMember') })}
              />
            )}
          />
        )}
      </Reading>
    </Screen>
  );
}
