/*
 * Draws an invented campus network as a map whose size the user picks with tabs. The chosen number
 * of switches is the only state: it selects the points per switch, builds the tree and keys the
 * map, so another size mounts a fresh map.
 */
import { useMemo, useState } from 'react';
import { toast } from '#/core/helpers/toast';
import { useHeader } from '../header/useHeader';
import { Screen } from '../screen/Screen';
import { Tabs } from '../screen/Tabs';
import { TopologyMap } from '../topology/TopologyMap';
import { campus } from './campus';
import { words } from './words';

/** By number of access switches. */
const sizes = [
  { value: 2, points: 8 },
  { value: 12, points: 24 },
  { value: 40, points: 48 },
];

export default function TopologyMapDemo() {
  const [switches, setSwitches] = useState(40);
  const root = useMemo(() => campus(switches, sizes.find(({ value }) => value === switches)?.points), [switches]);
  useHeader({ title: words('Topology map', '拓扑图'), subtitle: words('Harbour campus', '海港校区') });
  // Counts each switch with its points, then adds the gateway and two cores: 2 * (8 + 1) + 3 = 21.
  const label = ({ value, points }: (typeof sizes)[number]) =>
    words(`${value * (points + 1) + 3} devices`, `${value * (points + 1) + 3} 台设备`);
  return (
    <Screen
      scroll={false}
      top={
        <Tabs
          tabs={sizes.map((each) => ({ value: each.value, label: label(each) }))}
          value={switches}
          onChange={setSwitches}
        />
      }
    >
      <TopologyMap key={switches} root={root} onPress={({ name }) => toast.showCenterTips(name)} />
    </Screen>
  );
}
