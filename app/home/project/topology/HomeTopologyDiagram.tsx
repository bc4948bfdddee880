import { ScrollView, StyleSheet, View } from 'react-native';
import Svg, { Circle, G, Path } from 'react-native-svg';
import { useCentredScroll } from '#/components/topology/useCentredScroll';
import { Colors } from '#/core/constants/Colors';
import type { BridgeLink } from '#/model/devices/bridgeQuality';
import type { HomeTopoNode } from './homeTree';
import { layOutTree, linkPath } from './layOutTree';
import { colorOf, TopologyDevice, TopologyInternet } from './TopologyDevice';

/** What is known about a device besides its place in the tree. */
export type DeviceNote = Partial<Pick<BridgeLink, 'bridgeQuality' | 'bridgeData' | 'createTime'>> & {
  name?: string;
  staNum?: number;
  /** What the device is doing if it is offline. */
  task?: 'restarting' | 'updating';
};

type Props = {
  topoData: HomeTopoNode;
  notes: ReadonlyMap<string | undefined, DeviceNote>;
  gotoDeivceCallBack: (node: HomeTopoNode) => void;
  width: number;
};

/**
 * Draws the tree from the Internet down: a box for each device and a line for each link, coloured by its quality.
 * Scrolls sideways if it is wider than `width`.
 */
export function HomeTopologyDiagram({ topoData, notes, gotoDeivceCallBack, width: availableWidth }: Props) {
  // The router is in the middle.
  const centredScroll = useCentredScroll(availableWidth);
  const { nodes, width, height } = layOutTree(topoData, availableWidth);
  const links = nodes
    .flatMap((to) => (to.parent ? { from: to.parent, to, color: colorOf(to.node, notes.get(to.node.deviceSn)) } : []))
    // Links from one device share their first part. Blue ones are drawn last, so that it shows the best link.
    .sort((a, b) => Number(a.color === Colors.primary5) - Number(b.color === Colors.primary5));
  return (
    <ScrollView
      {...centredScroll}
      horizontal
      scrollEnabled={width > availableWidth}
      showsHorizontalScrollIndicator={width > availableWidth}
    >
      <View style={{ width, height }}>
        {nodes.map(({ node, parent, isRoomy, ...box }) => (
          <View
            key={node.deviceSn ?? 'internet'}
            style={[styles.box, { left: box.x - box.width / 2, top: box.y, width: box.width, height: box.height }]}
          >
            {parent ? (
              <TopologyDevice
                node={node}
                note={notes.get(node.deviceSn)}
                isRoomy={isRoomy}
                onPress={() => gotoDeivceCallBack(node)}
              />
            ) : (
              <TopologyInternet node={node} />
            )}
          </View>
        ))}
        <Svg width={width} height={height} style={styles.links}>
          {links.map(({ from, to, color }) => (
            <G key={to.node.deviceSn}>
              <Path d={linkPath(from, to)} fill="none" stroke={color} strokeWidth={2} />
              <Circle cx={from.x} cy={from.y + from.height} r={3} fill={color} />
              <Circle cx={to.x} cy={to.y} r={3} fill={color} />
            </G>
          ))}
        </Svg>
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  links: { position: 'absolute', pointerEvents: 'none' },
  box: { position: 'absolute' },
});
