import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useEventRights } from '#/features/partner';
import { ActivityCard } from './ActivityCard';
import { ProvideBlock } from './ProvideBlock';
import { useLogin } from './useLogin';

/**
 * Shows the page of a partner company: buttons for events and for handing out branded kits, and the number of its
 * customers. Without a login, these buttons open the login first.
 */
export function CompanyPageIntl({ reload }: { reload: () => void }) {
  const t = I18n.t;
  const login = useLogin();
  const { isVad, isCseUser, hasRightsToPublic } = useEventRights();
  const afterLogin = (open: () => void) => () => (login ? open() : navigate('Login', { reload }));
  return (
    <>
      <ActivityCard
        icon="calendar"
        title={t('Workshop.vadSchedule')}
        text={t('Workshop.vadScheduleTips')}
        onPress={afterLogin(() => navigate('VADList', { isCseUser, isVad }))}
      />
      <View style={styles.pair}>
        <ActivityCard
          half
          icon="forum"
          title={t('Workshop.workshop')}
          text={t('Workshop.workshopTips')}
          onPress={afterLogin(() =>
            navigate('CreateWorkshop', { edit: false, refresh: reload, isCseUser, hasRightsToPublic }),
          )}
        />
        <ActivityCard
          half
          icon="package-variant"
          title={t('Workshop.tavrin')}
          text={t('Workshop.tavrinTips')}
          onPress={afterLogin(() => navigate('QRCodeTavrin', {}))}
        />
      </View>
      <ProvideBlock icon="yeji" title={t('common.staNum')} keys={['managerCustomerCount', 'customerCount']} />
    </>
  );
}

const styles = StyleSheet.create({ pair: { flexDirection: 'row', gap: space.m } });
