/*
 * Fills the place of a page with a picture, a message and one button that calls `refresh`. It
 * keeps no state, so whoever renders it must also take it away.
 */
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Button } from '../kit/Button';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { space } from '../theme';

/** Replaces a page that couldn't be loaded. */
export function NoAccessView({ refresh }: { refresh: () => void }) {
  const { height } = useWindowDimensions();
  // Starting from the window's height, the view has a size even where its parent sets none;
  // `flexShrink` lets it give way when there is less room.
  return (
    <View role="alert" style={[styles.page, { flexBasis: height }]}>
      <Picture source={getImage('noResult')} style={styles.picture} />
      <Text style={styles.words}>{I18n.t('common.noAccess')}</Text>
      <Button type="primary" onPress={refresh} style={styles.button}>
        {I18n.t('common.refreshing')}
      </Button>
    </View>
  );
}

const styles = StyleSheet.create({
  page: {
    flexGrow: 1,
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xl,
    padding: space.l,
    backgroundColor: Colors.bg1,
  },
  picture: { width: 160 },
  words: { fontWeight: '400', fontSize: 18, lineHeight: 26, color: Colors.text1, textAlign: 'center' },
  button: { width: 250, height: 45, borderRadius: 5 },
});
