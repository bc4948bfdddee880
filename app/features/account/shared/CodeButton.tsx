import { ActivityIndicator, StyleSheet, Text } from 'react-native';
import { Press } from '#/components/kit/Press';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';

type Props = {
  /** Seconds until another code can be requested. */
  left: number;
  /** The request is running. */
  busy?: boolean;
  onPress: () => void;
};

/** Requests a code. Stands beside the label of the number or address that gets it. */
export const CodeButton = ({ left, busy, onPress }: Props) => {
  const waits = busy || left > 0;
  return (
    <Press
      disabled={waits}
      aria-busy={!!busy}
      reach={6}
      onPress={onPress}
      style={[styles.button, waits && styles.waits]}
    >
      {busy ? (
        <ActivityIndicator size={16} color={Colors.text2} />
      ) : (
        <Text style={[styles.text, waits && styles.waitsText]}>
          {left > 0
            ? `${I18n.t('account.sendAgainTips')} (${withUnit(left, I18n.t('common.second'))})`
            : I18n.t('account.getCaptchaTips')}
        </Text>
      )}
    </Press>
  );
};

const styles = StyleSheet.create({
  button: {
    minWidth: 80,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: space.m,
    borderRadius: radius.full,
    backgroundColor: Colors.primary5,
  },
  waits: { minWidth: 100, backgroundColor: Colors.line4 },
  text: { ...type.note, fontWeight: '600', color: Colors.bg3 },
  waitsText: { color: Colors.text2 },
});
