import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { hairline, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { type CameraPort, colorOf, shortName } from './cameraPorts';

type Props = { port: CameraPort; onPress: (port: CameraPort) => void };

/**
 * A row for a port, with the camera or recorder that is connected to it and the address of that device. The colour
 * shows whether the link works.
 */
export function CameraPortRow({ port, onPress }: Props) {
  const color = colorOf(port);
  return (
    <Press onPress={() => onPress(port)} style={styles.row}>
      <View style={styles.words}>
        <Iconfont name="duankou_shang" size={22} color={color} />
        <Text style={type.label}>{shortName(port.interfaceGist)}</Text>
        <View style={styles.cable} />
        <Iconfont name={port.deviceType === 'NVR' ? 'nvr_new' : 'cameraNew'} size={22} color={color} />
        <Text style={type.text}>{port.deviceType}</Text>
        <Text style={styles.address}>{port.ipOrMacAddress}</Text>
      </View>
      <Iconfont name="youbian" size={20} color={Colors.text3} />
    </Press>
  );
}

const styles = StyleSheet.create({
  row: { ...hairline, flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: size.row, paddingVertical: 6 },
  // On a narrow phone the address has a line of its own.
  words: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6, rowGap: 2 },
  cable: { width: space.l, height: 2, backgroundColor: Colors.success5 },
  address: { ...type.text, color: Colors.text2, marginLeft: 'auto' },
});
