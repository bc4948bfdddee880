import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { hairline, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { type CameraPort, colorOf, shortName } from './cameraPorts';

type Props = { port: CameraPort; onPress: (port: CameraPort) => void };

/** A port, the camera or recorder on it, and where that answers. */
export function CameraPortRow({ port, onPress }: Props) {
  const color = colorOf(port);
  return (
    <Press onPress={() => onPress(port)} style={styles.row}>
      <Iconfont name="duankou_shang" size={22} color={color} />
      <Text style={type.label}>{shortName(port.interfaceGist)}</Text>
      <View style={styles.cable} />
      <Iconfont name={port.deviceType === 'NVR' ? 'nvr_new' : 'cameraNew'} size={22} color={color} />
      <Text style={type.text}>{port.deviceType}</Text>
      <Text numberOfLines={1} style={styles.address}>
        {port.ipOrMacAddress}
      </Text>
      <Iconfont name="youbian" size={20} color={Colors.text3} />
    </Press>
  );
}

const styles = StyleSheet.create({
  row: { ...hairline, flexDirection: 'row', alignItems: 'center', gap: 6, height: size.row },
  cable: { width: space.l, height: 2, backgroundColor: Colors.success5 },
  address: { ...type.text, flex: 1, color: Colors.text2, textAlign: 'right' },
});
