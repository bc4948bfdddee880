/*
 * Builds the head of a home tab from two parts: a row with title and buttons, and below it an
 * optional banner. The tab, the login, the list and `isRealCode` are first turned into a few
 * flags, and the drawing then depends on these. `btnValue` has a double role, as it names the
 * button and also selects its kind.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { useInsets } from '../screen/useInsets';
import { radius, size, space, type } from '../theme';

/**
 * Compared with `btnValue` as it stands: exactly this text gives the messages icon and drops the
 * search button. Any other label, or none, gives the add icon beside the search button.
 */
const CONTACT = '联系客服';

type Props = {
  moduleKey?: 'Project' | 'VelaService' | 'UserCenter';
  headTitle?: string;
  headValue?: string;
  /** The cloud login; none while no one is logged in. */
  nimboAuth?: object | null;
  /** The tab's list. */
  dataList?: unknown[];
  btnValue?: string;
  searchCallBack?: () => void;
  headCallBack?: () => void;
  /**
   * Title of the banner. Without it there is no banner, whoever the user is.
   */
  title?: string;
  value?: string;
  callBack?: () => void;
  isRealCode?: boolean;
  /**
   * Puts `titleView` in place of the title and both buttons. The banner below isn't affected.
   */
  isShowSearchModal?: boolean;
  titleView?: ReactNode;
};

/**
 * The head of a tab of the home page: its title, a search button, and a button that adds something or opens messages.
 * New users, and on the service tab users without a real code (`isRealCode`), also get a banner that invites them to
 * try the application.
 */
export function HomeTabHeader({
  moduleKey,
  headTitle,
  headValue,
  nimboAuth,
  dataList,
  btnValue,
  searchCallBack,
  headCallBack,
  title,
  value,
  callBack,
  isRealCode = false,
  isShowSearchModal = false,
  titleView,
}: Props) {
  const insets = useInsets();
  const isContactButton = btnValue === CONTACT;
  const isProjectTab = moduleKey === 'Project';
  const isServiceTab = moduleKey === 'VelaService';
  // The user tab shows its note only while no one is logged in; the project and service tabs show
  // it in both cases.
  const hasNoteBelowTitle = isProjectTab || isServiceTab || (moduleKey === 'UserCenter' && !nimboAuth);
  // On the project tab the list has to be there and empty. While `dataList` is undefined the
  // comparison fails, so the banner doesn't flash up before the projects are known.
  const isNewUser = !nimboAuth && (!isProjectTab || dataList?.length === 0);
  // On the service tab a login alone doesn't end the invitation; it takes a real code as well.
  const mayInvite = isNewUser || (isServiceTab && !isRealCode);
  // Only adds space below the head; a missing list counts as no projects.
  const hasProjects = isProjectTab && !!dataList?.length;
  return (
    <View style={[styles.head, { paddingTop: insets.top }, hasProjects && styles.aboveProjects]}>
      <View style={styles.row}>
        {isShowSearchModal ? (
          titleView
        ) : (
          <>
            <View style={styles.names}>
              <Text role="heading" numberOfLines={1} style={type.title}>
                {headTitle}
              </Text>
              {hasNoteBelowTitle && headValue ? <Text style={type.note}>{headValue}</Text> : null}
            </View>
            {isContactButton ? null : (
              <Press aria-label={I18n.t('Common.search')} onPress={searchCallBack} reach={4} style={styles.search}>
                <Iconfont name="fangdajing" size={20} color={Colors.text2} />
                <Text style={type.note}>{I18n.t('Common.search')}</Text>
              </Press>
            )}
            <Press aria-label={btnValue ?? I18n.t('components.add')} onPress={headCallBack} style={styles.button}>
              {isContactButton ? (
                <Iconfont name="xiaoxi" size={30} color={Colors.text1} />
              ) : (
                <Iconfont name="jiaxiangmu" size={40} color={Colors.primary5} />
              )}
            </Press>
          </>
        )}
      </View>
      {title && mayInvite ? (
        <Press onPress={callBack} style={styles.banner}>
          <Iconfont name="tiyan02" size={28} color={Colors.primary5} />
          <View style={styles.names}>
            <Text style={type.label}>{title}</Text>
            {value ? <Text style={type.note}>{value}</Text> : null}
          </View>
          <Text style={styles.tryNow}>{I18n.t('components.tryNow')}</Text>
        </Press>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  head: { paddingHorizontal: space.l, paddingBottom: space.s, backgroundColor: Colors.bg3 },
  aboveProjects: { paddingBottom: space.l },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.s, minHeight: size.header },
  names: { flex: 1 },
  search: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    height: 36,
    paddingHorizontal: space.m,
    borderRadius: radius.full,
    backgroundColor: Colors.bg1,
  },
  button: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center', marginRight: -4 },
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    marginTop: space.s,
    padding: space.m,
    borderRadius: radius.card,
    backgroundColor: Colors.primary1,
  },
  tryNow: { ...type.label, color: Colors.primary5 },
});
