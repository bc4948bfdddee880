import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';

/** An empty band between the sections of a list. */
export const SectionGap = ({ style }: { style?: StyleProp<ViewStyle> }) => (
  <View style={[{ height: 8, backgroundColor: Colors.spaceLine }, style]} />
);
