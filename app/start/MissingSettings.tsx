import { Text, View } from 'react-native';

/** A build for customers that lacks settings says so, instead of failing at the first call. */
export const MissingSettings = ({ names }: { names: string[] }) => (
  <View style={{ flex: 1, padding: 24, justifyContent: 'center', gap: 12 }}>
    <Text style={{ fontSize: 20, fontWeight: '700' }}>This build lacks settings</Text>
    <Text>{names.join('\n')}</Text>
  </View>
);
