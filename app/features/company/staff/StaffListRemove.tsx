import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { askBefore } from '#/components/overlay/askBefore';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Owner } from '#/core/helpers/roles';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { StaffMember } from '../teamCalls';
import { StaffRow } from './StaffRow';
import { handOver, personOf, STAFF_KEY, useStaff } from './staff';

/** A page where the owner chooses the member to whom he hands the company over. He has to confirm it. */
export default function StaffListRemove({ route }: ScreenProps<'StaffListRemove'>) {
  const t = I18n.t;
  useHeader({ title: route.params?.title || t('staffCompany.removeTitle') });
  const staff = useStaff();
  const { run, isBusy } = useWrite(handOver, [STAFF_KEY], (msg) => {
    back(route);
    toast.showCenterTips(msg || t('staffCompany.handedOver'), 2000);
  });
  const askToHandOver = (member: StaffMember) =>
    askBefore(
      {
        title: t('staffCompany.handOverTo', { name: personOf(member).name }),
        message: t('staffCompany.handOverEffect'),
        act: t('staffCompany.removeHe'),
      },
      () => run(member.userId),
    );
  const otherMembers = staff.data?.filter(({ teamRole }) => teamRole !== Owner);
  return (
    <Screen scroll={!otherMembers?.length}>
      <Reading
        query={{ ...staff, data: otherMembers }}
        isEmpty={(list) => !list.length}
        empty={<Empty icon="mystaff" title={t('staffCompany.noStaffTips')} text={t('staffCompany.inviteFirst')} />}
      >
        {(list) => (
          <LongRows
            data={list}
            keyExtractor={({ userId }) => `${userId}`}
            ListHeaderComponent={
              <View style={styles.tips}>
                <Notice tone="primary" text={t('staffCompany.handOverTips')} />
              </View>
            }
            renderRow={(member) => <StaffRow item={member} isRemove onItemPressed={() => askToHandOver(member)} />}
          />
        )}
      </Reading>
      <LoadingModal visible={isBusy} txt={t('common.pleaseWait2')} />
    </Screen>
  );
}

const styles = StyleSheet.create({ tips: { marginBottom: space.m } });
