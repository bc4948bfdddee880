import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useEventRights } from '#/features/partner';
import { ActivityCard } from './ActivityCard';
import { ProvideBlock } from './ProvideBlock';
import { useLogin } from './useLogin';

/** The partner programme's events, and the company's customers. */
export function CompanyPageIntl({ reload }: { reload: () => void }) {
  const t = I18n.t;
  const login = useLogin();
  const { isVad, isCseUser, hasRightsToPublic } = useEventRights();
  const signedIn = (open: () => void) => () => (login ? open() : navigate('Login', { reload }));
  return (
    <>
      <ActivityCard
        icon="calendar"
        title={t('Workshop.vadSchedule')}
        text={t('Workshop.vadScheduleTips')}
        onPress={signedIn(() => navigate('VADList', { isCseUser, isVad }))}
      />
      <View style={styles.pair}>
        <ActivityCard
          half
          icon="forum"
          title={t('Workshop.workshop')}
          text={t('Workshop.workshopTips')}
          onPress={signedIn(() =>
            navigate('CreateWorkshop', { edit: false, refresh: reload, isCseUser, hasRightsToPublic }),
          )}
        />
        <ActivityCard
          half
          icon="package-variant"
          title={t('Workshop.tavrin')}
          text={t('Workshop.tavrinTips')}
          onPress={signedIn(() => navigate('QRCodeTavrin', {}))}
        />
      </View>
      <ProvideBlock icon="yeji" title={t('common.staNum')} keys={['managerCustomerCount', 'customerCount']} />
    </>
  );
}

const styles = StyleSheet.create({ pair: { flexDirection: 'row', gap: space.m } });
