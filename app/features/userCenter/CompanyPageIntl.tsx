import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';
import { CSE, Provider, Sale } from '#/core/helpers/roles';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { cloudCall, type Row, route } from '#/services/cloud/cloudCall';
import { ActivityCard } from './ActivityCard';
import { useLogin, useMembership } from './company';
import { goTo } from './goTo';
import { ProvideBlock } from './ProvideBlock';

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
  const account = useLogin()?.account ?? '';
  const { team } = useMembership();
  const isProvider = team?.teamType === Provider;
  const { data } = useRead(['publishWorkshops', account, `${isProvider}`], async () =>
    account && isProvider ? fetchPublishScheduleInfo(account) : { success: true, enablePublish: false },
  );
  const isCseUser = [CSE, Sale].includes(team?.teamType ?? '');
  const hasRightsToPublic = isCseUser || !!data?.enablePublish;

  const activity = (name: string, routeName: string, params: object) => () =>
    store.getState().app.nimboAuth ? goTo(name, routeName, params) : navigate('Login', { reload });
  return (
    <>
      <ActivityCard
        icon="calendar"
        title={t('Workshop.vadSchedule')}
        text={t('Workshop.vadScheduleTips')}
        onPress={activity(t('Workshop.vadSchedule'), 'VADList', { isCseUser, isVad: isProvider })}
      />
      <View style={styles.pair}>
        <ActivityCard
          half
          icon="forum"
          title={t('Workshop.workshop')}
          text={t('Workshop.workshopTips')}
          onPress={activity(t('Workshop.workshop'), 'CreateWorkshop', {
            edit: false,
            refresh: reload,
            isCseUser,
            hasRightsToPublic,
          })}
        />
        <ActivityCard
          half
          icon="package-variant"
          title={t('Workshop.tavrin')}
          text={t('Workshop.tavrinTips')}
          onPress={activity(t('Workshop.tavrin'), 'QRCodeTavrin', {})}
        />
      </View>
      <ProvideBlock icon="yeji" title={t('common.staNum')} keys={['managerCustomerCount', 'customerCount']} />
    </>
  );
}

const styles = StyleSheet.create({ pair: { flexDirection: 'row', gap: space.m } });
