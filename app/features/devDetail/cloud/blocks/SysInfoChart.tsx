import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';
import { useRead } from '#/core/useRead';
import type { DevicePage } from '../../common/devicePage';
import { deviceKey } from '../../common/useDevice';
import { askAbout, getSysInfo } from './deviceFigures';
import { UsagePie } from './UsagePie';

/** Use of a gateway's or controller's memory and processor, as last reported. */
export function SysInfoChart({ page }: { page: DevicePage }) {
  const { data } = useRead([...deviceKey(page), 'sysinfo'], () => askAbout(page, getSysInfo));
  const { usedRate, cpu } = data?.data ?? {};
  return (
    <View style={styles.pies}>
      <UsagePie kind="memory" rate={usedRate} look="small" />
      <UsagePie kind="cpu" rate={cpu} look="small" />
    </View>
  );
}

const styles = StyleSheet.create({ pies: { flexDirection: 'row', gap: space.s } });
