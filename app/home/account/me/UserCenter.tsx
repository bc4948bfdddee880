import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Gradient } from '#/components/picture/Gradient';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useInsets } from '#/components/screen/useInsets';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { back, navigate } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { signIn } from '../../project/add/addRouter';
import { useCurrentHome } from '../../project/homes/currentHome';
import { isInCloud } from '../../project/homes/readHomes';
import { useHomes } from '../../project/homes/useHomes';

/** Shows the user's name and picture at the head of the page. A tap calls `onPress`. */
const Person = ({ name, note, onPress }: { name: string; note?: string; onPress: () => void }) => (
  <Press onPress={onPress} style={styles.person}>
    <View style={styles.picture}>
      <Iconfont name="account" size={32} color={Colors.primary5} />
    </View>
    <View style={styles.names}>
      <Text numberOfLines={1} style={[type.title, styles.light]}>
        {name}
      </Text>
      {note ? (
        <Text numberOfLines={1} style={[type.text, styles.light]}>
          {note}
        </Text>
      ) : null}
    </View>
    <Iconfont name="youbian" color={Colors.white} />
  </Press>
);

/**
 * Leads to everything about the user and the application: his account or the login, sharing of his home, settings,
 * feedback and the version.
 */
export default function UserCenter() {
  const t = I18n.t;
  useHeader({ title: t('home.me'), hidden: true });
  const { top } = useInsets();
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  const name = useSelector(({ tamvelo }: StoreState) => `${tamvelo.homeUser?.userName ?? ''}`);
  // Not `useHomeNetwork`: the first tab may still be reading the home.
  const { home: network } = useCurrentHome(useHomes(account).homes);
  return (
    <View style={styles.page}>
      <View style={[styles.head, { paddingTop: top || 20 }]}>
        <Gradient from={Colors.primary5} to={Colors.primary6} />
        <Press onPress={() => back()} aria-label={t('components.close')} style={styles.close}>
          <Iconfont name="guanbi" size={25} color={Colors.white} />
        </Press>
        {account ? (
          <Person name={name || account} note={name && account} onPress={() => navigate('HomeUserCenterDetail')} />
        ) : (
          <Person name={t('project.loginMore')} onPress={() => void signIn('我的')} />
        )}
      </View>
      <Screen>
        <Rows>
          {network && isInCloud(network) ? (
            <Row
              icon="account-group"
              title={t('netShare.shareTitle')}
              onPress={() => navigate('ShareCenter', { network })}
            />
          ) : null}
          <Row icon="gongxiang_new" title={t('homeMe.recommend')} onPress={() => navigate('ShareHomeApp')} />
        </Rows>
        <Rows>
          <Row icon="shezhi" title={t('common.setting')} onPress={() => navigate('GreadSet')} />
          <Row icon="forum" title={t('FeedbackIntl.title')} onPress={() => navigate('Suggestion')} />
          <Row icon="shuoming" title={t('common.about')} onPress={() => navigate('HomeAbout')} />
        </Rows>
      </Screen>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.bg1 },
  head: {
    paddingHorizontal: space.l,
    paddingBottom: space.xl,
    borderBottomLeftRadius: 22,
    borderBottomRightRadius: 22,
    overflow: 'hidden',
    backgroundColor: Colors.primary5,
  },
  close: { width: size.touch, height: size.touch, justifyContent: 'center', marginLeft: -4 },
  person: { flexDirection: 'row', alignItems: 'center', gap: space.m, paddingTop: space.s },
  picture: {
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.white,
  },
  names: { flex: 1, gap: 2 },
  light: { color: Colors.white },
});
