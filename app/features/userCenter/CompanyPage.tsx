import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { ActivityCard } from './ActivityCard';
import { BackOfficeCard } from './BackOfficeCard';
import { openWebPage } from './cloudPages';
import { ProvideBlock } from './ProvideBlock';

/** What a distributor or a sales company does: its leads, its events, its customers and its figures. */
export function CompanyPage() {
  const t = I18n.t;
  const activity = (key: 'boss' | 'salon' | 'demobox', name: string) => () => openWebPage(t(name), `/#/${key}`);
  return (
    <>
      <BackOfficeCard onPress={activity('boss', 'userCenterIntl.bossSystem')} />
      <View style={styles.pair}>
        <ActivityCard
          half
          icon="forum"
          title={t('userCenterIntl.salongSystem')}
          text={t('userCenterIntl.salongTip')}
          onPress={activity('salon', 'userCenterIntl.salongSystem')}
        />
        <ActivityCard
          half
          icon="bullhorn"
          title={t('userCenterIntl.dituiSystem')}
          text={t('userCenterIntl.dituiTip')}
          onPress={activity('demobox', 'userCenterIntl.dituiSystem')}
        />
      </View>
      <ProvideBlock
        icon="myclient"
        title={t('userCenterIntl.customerManage')}
        keys={['managerCustomerCount', 'customerCount']}
      />
      <ProvideBlock icon="yeji" title={t('userCenterIntl.performManage')} keys={['totalSales', 'memberCount']} />
    </>
  );
}

const styles = StyleSheet.create({ pair: { flexDirection: 'row', gap: space.m } });
