import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Colors } from '#/core/constants/Colors';
import { navigationRef, reset } from '#/core/navigation';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { homeTabs, introduction } from './firstScreens';
import { readProjects } from './projects/projectLists';
import { projectTab } from './projectTab';

const isReady = () =>
  new Promise<void>((resolve) => {
    if (navigationRef.isReady()) return resolve();
    const stop = navigationRef.addListener('ready', () => {
      stop();
      resolve();
    });
  });

/** Whoever is signed in begins with his projects, and so does whoever has some on this phone: on site they work. */
const beginsAtHome = async () => {
  if (store.getState().app.nimboAuth?.key) return true;
  await networkStore.loading;
  return readProjects().own.length > 0;
};

const openFirst = async () => {
  const isHome = await beginsAtHome();
  const screens = isHome ? [homeTabs, projectTab] : [introduction];
  // A screen that cannot be fetched says so itself when it is shown.
  await Promise.allSettled([isReady(), ...screens.map((screen) => screen.preload())]);
  reset([{ routeName: isHome ? 'HomeTabs' : 'Introduction' }]);
};

/** What is seen until the first real screen is here, and not a moment longer. */
export default function Advertising() {
  useEffect(() => void openFirst(), []);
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
