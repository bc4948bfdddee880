import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Colors } from '#/core/constants/Colors';
import { navigationRef, reset } from '#/core/navigation';
import { store } from '#/core/store/store';
import { homeTabs, introduction } from './firstScreens';
import { projectTab } from './projectTab';

const isReady = () =>
  new Promise<void>((resolve) => {
    if (navigationRef.isReady()) return resolve();
    const stop = navigationRef.addListener('ready', () => {
      stop();
      resolve();
    });
  });

/** What is seen until the first real screen is here, and not a moment longer. */
export default function Advertising() {
  useEffect(() => {
    const isSignedIn = !!store.getState().app.nimboAuth?.key;
    const screens = isSignedIn ? [homeTabs, projectTab] : [introduction];
    // A screen that cannot be fetched says so itself when it is shown.
    void Promise.allSettled([isReady(), ...screens.map((screen) => screen.preload())]).then(() =>
      reset([{ routeName: isSignedIn ? 'HomeTabs' : 'Introduction' }]),
    );
  }, []);
  return (
    <View style={styles.page}>
      <Picture source={getImage('initAd')} style={styles.picture} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.bg3 },
  picture: { width: 200 },
});
