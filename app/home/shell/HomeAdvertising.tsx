import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Press } from '#/components/kit/Press';
import { useWholeWindow } from '#/components/pageWidth';
import { useInsets } from '#/components/screen/useInsets';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { preloadHomeTabs } from './firstScreens';

const SKIP_DELAY_MS = 1000;

/** Waits until the code of the first page is loaded, then opens it. If that takes long, a button opens it at once. */
export default function HomeAdvertising() {
  useWholeWindow();
  const { top } = useInsets();
  const [isSkipShown, setSkipShown] = useState(false);
  const hasGoneOn = useRef(false);
  const openFirstPage = () => {
    if (!hasGoneOn.current) store.dispatch(appActions.resetToHome());
    hasGoneOn.current = true;
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when it opens
  useEffect(() => {
    const timer = setTimeout(setSkipShown, SKIP_DELAY_MS, true);
    void preloadHomeTabs().then(openFirstPage);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View style={styles.page}>
      <ActivityIndicator size="large" />
      {isSkipShown ? (
        <Press onPress={openFirstPage} style={[styles.skip, { top: Math.max(top, 30) }]}>
          <Text style={styles.label}>{I18n.t('common.skip')}</Text>
        </Press>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.bg3 },
  skip: {
    position: 'absolute',
    right: 10,
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.bg1,
  },
  label: { ...type.note, color: Colors.text2 },
});
