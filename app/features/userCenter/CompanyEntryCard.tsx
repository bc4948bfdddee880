import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { Employee } from '#/core/helpers/roles';
import { toast } from '#/core/helpers/toast';
import { hasRoute } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { companyLabel, getBindBossState, useKnowsMembership, useMembership } from '#/features/company';
import { goTo } from './goTo';

/** The user's company, or the way to one. */
export function CompanyEntryCard() {
  const t = I18n.t;
  const { team = {}, teamMember = {} } = useMembership();
  const isKnown = useKnowsMembership();
  const { rolesName, rolesFontBgColor } = companyLabel(team);
  // The company's page reads what isn't known yet.
  const hasTeam = !!teamMember.teamId || !isKnown;
  const name = team.teamName || t('staffCompany.companyManage');
  const target = hasTeam ? 'MyCompany' : 'StaffCompanyCreate';
  const leads = hasRoute(target);
  const next = () => {
    if (!leads) return t('userCenterIntl.soon');
    if (!hasTeam) return t('staffCompany.clickBuild2');
    return t(!isKnown || teamMember.teamRole === Employee ? 'staffCompany.review' : 'staffCompany.manage');
  };

  const { run: open, isBusy } = useWrite(
    async () => Constant.isIntlVersion() && !hasTeam && (await getBindBossState())?.data?.bindStatus === 'Init',
    [],
    (hasAsked) => {
      if (hasAsked) return toast.showCenterTips(t('staffCompany.createCompanyTips'), 4000);
      trackEvent(eventRecords.teamManage);
      goTo(t('staffCompany.companyManage'), target, { title: '' });
    },
  );

  return (
    <Press
      aria-label={[name, rolesName, next()].filter(Boolean).join(', ')}
      aria-busy={isBusy}
      disabled={isBusy}
      onPress={() => open()}
      style={styles.card}
      pressedStyle={styles.pressed}
    >
      <View style={styles.names}>
        <Text numberOfLines={2} style={styles.name}>
          {name}
        </Text>
        {rolesName ? (
          <StatusBadge
            text={rolesName}
            style={{ backgroundColor: `${rolesFontBgColor}1A` }}
            textStyle={{ color: rolesFontBgColor }}
          />
        ) : null}
      </View>
      <Text style={leads ? styles.next : type.note}>{next()}</Text>
      {leads && !hasTeam ? <View style={styles.dot} /> : null}
      {isBusy ? (
        <ActivityIndicator size="small" />
      ) : leads ? (
        <Iconfont name="youjiantou02" size={22} color={Colors.text3} style={styles.arrow} />
      ) : null}
    </Press>
  );
}

const styles = StyleSheet.create({
  card: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.s,
    paddingHorizontal: space.l,
    paddingVertical: space.s,
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  pressed: { backgroundColor: Colors.primary01 },
  names: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6, rowGap: 2 },
  name: { ...type.name, maxWidth: 180, flexShrink: 1 },
  next: { ...type.text, color: Colors.text2 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: Colors.danger5 },
  arrow: { marginLeft: -8, marginRight: -6 },
});
