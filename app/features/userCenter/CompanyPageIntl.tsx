import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';
import { hasRoute, navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useEventRights } from '#/features/partner';
import { ActivityCard } from './ActivityCard';
import { goTo } from './goTo';
import { ProvideBlock } from './ProvideBlock';
import { useLogin } from './useLogin';

/** The partner programme's events, and the company's customers. */
export function CompanyPageIntl({ reload }: { reload: () => void }) {
  const t = I18n.t;
  const login = useLogin();
  const { isVad, isCseUser, hasRightsToPublic } = useEventRights();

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
          isVad,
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
