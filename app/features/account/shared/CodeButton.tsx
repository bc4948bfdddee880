import { ActivityIndicator, StyleSheet, Text, useWindowDimensions } from 'react-native';
import { Press } from '#/components/kit/Press';
import { textWidth } from '#/components/textWidth';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';

type Props = {
  /** Seconds until another code can be requested. */
  secondsLeft: number;
  /** The request is running. */
  busy?: boolean;
  onPress: () => void;
};

const waitText = (secondsLeft: number) =>
  `${I18n.t('account.sendAgainTips')} (${withUnit(secondsLeft, I18n.t('common.second'))})`;

const MOST_SECONDS = 60;

/**
 * A button that requests a code, or shows when the next one can be requested. Stands beside the label of the number or
 * address that gets it.
 */
export const CodeButton = ({ secondsLeft, busy, onPress }: Props) => {
  const isWaiting = busy || secondsLeft > 0;
  const { fontScale } = useWindowDimensions();
  const minWidth = textWidth(waitText(MOST_SECONDS), styles.text) * fontScale + 2 * space.m;
  return (
    <Press
      disabled={isWaiting}
      aria-busy={!!busy}
      reach={6}
      onPress={onPress}
      style={[styles.button, { minWidth }, isWaiting && styles.waits]}
    >
      {busy ? (
        <ActivityIndicator size={16} color={Colors.text2} />
      ) : (
        <Text style={[styles.text, isWaiting && styles.waitsText]}>
          {secondsLeft > 0 ? waitText(secondsLeft) : I18n.t('account.getCaptchaTips')}
        </Text>
      )}
    </Press>
  );
};

const styles = StyleSheet.create({
  button: {
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: space.m,
    borderRadius: radius.full,
    backgroundColor: Colors.primary5,
  },
  waits: { backgroundColor: Colors.line4 },
  text: { ...type.note, fontWeight: '600', color: Colors.bg3 },
  waitsText: { color: Colors.text2 },
});
