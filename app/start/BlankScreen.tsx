import { View } from 'react-native';
import { Colors } from '#/core/constants/Colors';

/** Shown until the stored state has been read. */
export const BlankScreen = () => <View style={{ flex: 1, backgroundColor: Colors.bg1 }} />;
