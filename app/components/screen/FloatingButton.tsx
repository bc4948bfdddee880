/*
 * Draws a pressable pill with an icon and a label, or a circle with the icon alone where the label
 * has no room. The window's size is read on each render, so the shape follows a rotation or a
 * resized window. The label still names the button for screen readers when it isn't drawn.
 */
import { StyleSheet, Text, useWindowDimensions } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { radius, shadow, type } from '../theme';

type Props = {
  icon?: IconName | (string & {});
  label: string;
  /** It lies over rows. */
  overRows?: boolean;
  onPress: () => void;
};

const MIN_HEIGHT_FOR_LABEL = 640;
/** On a narrower page the label would cover the text of a row. */
const MIN_WIDTH_FOR_LABEL = 600;

/** The main action of a list screen. */
export const FloatingButton = ({ icon = 'jia', label, overRows = false, onPress }: Props) => {
  const { width, height } = useWindowDimensions();
  // A low window drops the label whatever `overRows` says; a narrow one only if it is set. At 500
  // by 800 the button is round over rows and keeps its label elsewhere; at 800 by 600 it is round
  // in both cases.
  const isRound = height < MIN_HEIGHT_FOR_LABEL || (overRows && width < MIN_WIDTH_FOR_LABEL);
  return (
    <Press
      aria-label={label}
      onPress={onPress}
      style={[styles.button, isRound && styles.round]}
      pressedStyle={styles.pressed}
    >
      <Iconfont name={icon} color={Colors.bg3} />
      {isRound ? null : <Text style={styles.label}>{label}</Text>}
    </Press>
  );
};

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: 52,
    paddingHorizontal: 20,
    borderRadius: radius.full,
    backgroundColor: Colors.primary5,
    ...shadow.floating,
  },
  round: { width: 52, paddingHorizontal: 0, justifyContent: 'center' },
  pressed: { backgroundColor: Colors.primary6 },
  label: { ...type.name, color: Colors.bg3 },
});
