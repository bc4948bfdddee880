import { StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Badge } from '../kit/Badge';
import { DeviceCount } from '../screen/DeviceCount';
import { Notice } from '../screen/Notice';
import { StatusBadge } from '../screen/StatusBadge';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

const states = () =>
  [
    { tone: 'success', text: words('Online', '在线') },
    { tone: 'warning', text: words('Check', '需检查') },
    { tone: 'danger', text: words('Offline', '离线') },
    { tone: 'primary', text: 'PoE 12.4 W' },
    { tone: 'neutral', text: words('Not synchronised', '未同步') },
  ] as const;

/** Shows badges, states and counts of devices. */
export default function BadgeDemo() {
  const square = <View style={styles.square} />;
  return (
    <DemoScreen title={words('Badges', '徽标')}>
      <Sample title={words('Tags', '标签')} row style={styles.tags}>
        {[words('S', '促'), words('A', '销'), words('L', '特'), words('E', '价')].map((text) => (
          <Badge key={text} text={text} />
        ))}
      </Sample>
      <Sample title={words('Counts', '计数')} row style={styles.counts}>
        <Badge text={110}>
          <Iconfont name="xiaoxi02" size={30} color={Colors.text2} />
        </Badge>
        {[9, 50, 109, words('new', '新')].map((text) => (
          <Badge key={text} text={text}>
            {square}
          </Badge>
        ))}
        <Badge dot>{square}</Badge>
      </Sample>
      <Sample title={words('Corner', '角标')}>
        <Notice
          tone="primary"
          text={words('A corner badge is made for a child 50 wide.', '角标仅适用于宽度为 50 的内容。')}
        />
        <Badge corner text={words('new', '新')}>
          {square}
        </Badge>
      </Sample>
      <Sample title={words('States', '状态')} row>
        {states().map(({ tone, text }) => (
          <StatusBadge key={tone} tone={tone} text={text} />
        ))}
      </Sample>
      <Sample title={words('Devices', '设备')} row style={styles.counts}>
        <DeviceCount icon="gateway_new" online={1} all={1} />
        <DeviceCount icon="ap" online={8} all={9} />
        <DeviceCount icon="switch_new" online={0} all={4} />
      </Sample>
    </DemoScreen>
  );
}

const styles = StyleSheet.create({
  tags: { gap: 30 },
  counts: { gap: 24, paddingTop: 8 },
  square: { width: 50, height: 50, borderRadius: 12, backgroundColor: Colors.primary1 },
});
