import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Button } from '../kit/Button';
import { radius, shadow, space, type } from '../theme';

/** Most answers come sooner. */
const CANCEL_DELAY_MS = 2000;

/** A cancel button that appears once it takes long. */
const CancelButton = ({ onPress }: { onPress: () => void }) => {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLong(true), CANCEL_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  return isLong ? (
    <Button size="middle" onPress={onPress}>
      {I18n.t('common.cancel')}
    </Button>
  ) : null;
};

type Props = { text?: ReactNode; size?: 'small' | 'large' | number; dark?: boolean; onStop?: () => void };

/** Shows that something is under way, with a text. With `onStop`, a button to cancel appears after a while. */
export const LoadingBox = ({ text, size = 'large', dark, onStop }: Props) => (
  <View role="status" style={[styles.box, dark && styles.dark]}>
    <ActivityIndicator aria-label={I18n.t('Common.loading')} size={size} color={dark ? Colors.bg3 : Colors.primary5} />
    {(typeof text === 'string' && text) || typeof text === 'number' ? (
      <Text style={[styles.text, dark && styles.light]}>{text}</Text>
    ) : (
      text || null
    )}
    {onStop ? <CancelButton onPress={onStop} /> : null}
  </View>
);

const styles = StyleSheet.create({
  box: {
    alignItems: 'center',
    gap: space.m,
    minWidth: 128,
    maxWidth: 280,
    padding: space.xl,
    borderRadius: radius.dialog,
    backgroundColor: Colors.bg3,
    ...shadow.raised,
  },
  dark: { backgroundColor: Colors.text1 },
  text: { ...type.text, textAlign: 'center' },
  light: { color: Colors.bg3 },
});
