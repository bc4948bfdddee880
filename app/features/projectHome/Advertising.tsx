import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useWholeWindow } from '#/components/pageWidth';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Colors } from '#/core/constants/Colors';
import { reset } from '#/core/navigation';
import { prepareFirstScreen } from './firstScreens';

/** Shown until the first screen is loaded. */
export default function Advertising() {
  useWholeWindow();
  useEffect(() => void prepareFirstScreen().then((routeName) => reset([{ routeName }])), []);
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
