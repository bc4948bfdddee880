import { View } from 'react-native';
import { Colors } from '#/core/constants/Colors';

/** Stands until the stored state is back. */
export const BlankScreen = () => <View style={{ flex: 1, backgroundColor: Colors.bg1 }} />;
