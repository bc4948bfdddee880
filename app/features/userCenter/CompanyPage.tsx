import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';
import { openWebPage } from '#/components/web/openWebPage';
import { I18n } from '#/core/text/I18n';
import { ActivityCard } from './ActivityCard';
import { BackOfficeCard } from './BackOfficeCard';
import { ProvideBlock } from './ProvideBlock';

/** The page of a distributor or a sales company: its leads, events, customers and figures. */
export function CompanyPage() {
  const t = I18n.t;
  const activity = (key: 'salon' | 'demobox', title: string, text: string) => ({
    title,
    text,
    onPress: () => openWebPage(title, `/#/${key}`),
  });
  return (
    <>
      <BackOfficeCard onPress={() => openWebPage(t('userCenterIntl.bossSystem'), '/#/boss')} />
      <View style={styles.pair}>
        <ActivityCard
          half
          icon="forum"
          {...activity('salon', t('userCenterIntl.salongSystem'), t('userCenterIntl.salongTip'))}
        />
        <ActivityCard
          half
          icon="bullhorn"
          {...activity('demobox', t('userCenterIntl.dituiSystem'), t('userCenterIntl.dituiTip'))}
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
