import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { pageColumn, useWholeWindow } from '#/components/pageWidth';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { useInsets } from '#/components/screen/useInsets';
import { fill, radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { replace } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { getAppName, platformName } from '#/platform/phone';
import { isFeatureEnabled } from './isFeatureEnabled';

const maySkip = (state: StoreState) => platformName === 'ios' && isFeatureEnabled(state, 'loginSkipable');

/** Greets a user who isn't signed in. He can sign in, and in some editions go on without that. */
export default function Introduction() {
  useHeader({ title: '', hidden: true });
  useWholeWindow();
  const { bottom } = useInsets();
  const skippable = useSelector(maySkip);
  return (
    <View testID="first-screen" style={styles.page}>
      <Picture source={getImage(I18n.t('imgPath.loginBg'))} style={styles.picture} />
      <View style={[styles.over, { paddingBottom: bottom + space.xxl }]}>
        <Text role="heading" style={styles.name}>
          {getAppName()}
        </Text>
        <Text style={styles.text}>{I18n.t('home.introduce1')}</Text>
        <Button textStyle={styles.button} onPress={() => replace('Login')}>
          {I18n.t('register.loginBtn')}
        </Button>
        {skippable ? (
          <Press onPress={() => store.dispatch(appActions.resetToHome())} style={styles.skip}>
            <Text style={type.label}>{I18n.t('common.skip')}</Text>
          </Press>
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.primary5 },
  picture: { ...fill, width: '100%', height: '100%' },
  over: {
    position: 'absolute',
    ...pageColumn(),
    bottom: 0,
    minHeight: '33%',
    justifyContent: 'flex-end',
    gap: space.l,
    paddingHorizontal: space.xl,
  },
  name: { ...type.figure, color: Colors.white, textAlign: 'center' },
  text: { ...type.row, color: Colors.white, textAlign: 'center', marginBottom: space.s },
  button: { color: Colors.primary5 },
  skip: {
    alignSelf: 'center',
    height: 44,
    justifyContent: 'center',
    paddingHorizontal: space.xl,
    borderRadius: radius.full,
    backgroundColor: Colors.bg3,
  },
});
