import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { getMembership } from '../membership';
import { getCityName } from '../regions/regionTable';
import { NextStepCard } from './NextStepCard';

/** Shows that the company is created, and what its owner can do next. */
export default function StaffCompanyCreateSuccess({ route }: ScreenProps<'StaffCompanyCreateSuccess'>) {
  const t = I18n.t;
  const isIntl = Constant.isIntlVersion();
  const { title, teamData, AllCityList } = route.params ?? {};
  useHeader({ title: title || t('staffCompany.buildSuccess') });
  const { provinceName, cityName } = getCityName(teamData?.cityCode, AllCityList);
  return (
    <Screen>
      <View style={styles.done}>
        <Iconfont name="chenggong" size={64} color={Colors.success5} />
        <Text role="heading" style={type.title}>
          {t('staffCompany.buildSuccess')}
        </Text>
        {teamData?.teamName ? (
          <Text style={styles.text}>{labelled(t('staffCompany.companyTitle'), teamData.teamName)}</Text>
        ) : null}
        {!isIntl && provinceName && cityName ? (
          <Text style={styles.text}>{`${provinceName} | ${cityName}`}</Text>
        ) : null}
      </View>
      <NextStepCard
        headValue={t('staffCompany.installSuccessTips')}
        createCallback={() => replace(isIntl ? 'serviceProviderIntl2' : 'serviceProvider')}
      />
      <NextStepCard
        headTitle={t('staffCompany.provideTips')}
        btnText={t('staffCompany.provideSuccessTips')}
        createCallback={() => replace('SalesAuth', { teamMembers: getMembership() })}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  done: { alignItems: 'center', gap: space.s, paddingVertical: space.xl },
  text: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
