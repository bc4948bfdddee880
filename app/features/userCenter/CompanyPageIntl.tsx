import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';
import { CSE, Provider, Sale } from '#/core/helpers/roles';
import { hasRoute, navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useMembership } from '#/features/company';
import { cloudCall, type Row, route } from '#/services/cloud/cloudCall';
import { ActivityCard } from './ActivityCard';
import { goTo } from './goTo';
import { ProvideBlock } from './ProvideBlock';
import { useLogin } from './useLogin';

/** Whether a distributor may publish workshops. */
const fetchPublishScheduleInfo = cloudCall(
  (userId: string): Row<{ enablePublish: boolean }> => ({
    via: 'proxyIntl',
    method: 'GET',
    route: route`/service/api/workshop/release/vadpublish/check?userId=${userId}`,
    timeout: 8000,
  }),
);

/** The partner programme's events, and the company's customers. */
export function CompanyPageIntl({ reload }: { reload: () => void }) {
  const t = I18n.t;
  const login = useLogin();
  const account = login?.account ?? '';
  const { team } = useMembership();
  const isProvider = team?.teamType === Provider;
  const { data } = useRead(['publishWorkshops', account, `${isProvider}`], async () =>
    account && isProvider ? fetchPublishScheduleInfo(account) : { success: true, enablePublish: false },
  );
  const isCseUser = [CSE, Sale].includes(team?.teamType ?? '');
  const hasRightsToPublic = isCseUser || !!data?.enablePublish;

  const activity = (title: string, tip: string, routeName: string, params: object) => ({
    title,
    text: hasRoute(routeName) ? tip : t('userCenterIntl.soon'),
    onPress: () => (login ? goTo(title, routeName, params) : navigate('Login', { reload })),
  });
  const workshop = { edit: false, refresh: reload, isCseUser, hasRightsToPublic };
  return (
    <>
      <ActivityCard
        icon="calendar"
        {...activity(t('Workshop.vadSchedule'), t('Workshop.vadScheduleTips'), 'VADList', {
          isCseUser,
          isVad: isProvider,
        })}
      />
      <View style={styles.pair}>
        <ActivityCard
          half
          icon="forum"
          {...activity(t('Workshop.workshop'), t('Workshop.workshopTips'), 'CreateWorkshop', workshop)}
        />
        <ActivityCard
          half
          icon="package-variant"
          {...activity(t('Workshop.tavrin'), t('Workshop.tavrinTips'), 'QRCodeTavrin', {})}
        />
      </View>
      <ProvideBlock icon="yeji" title={t('common.staNum')} keys={['managerCustomerCount', 'customerCount']} />
    </>
  );
}

const styles = StyleSheet.create({ pair: { flexDirection: 'row', gap: space.m } });
