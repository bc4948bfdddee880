import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { lettersOf, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { CommunityBuilding, CommunityRow } from '#/services/cloud/communityAreas';
import type { CommunityDevice } from '#/services/cloud/smartCommunity';
import { deviceState, deviceStates } from './deviceState';

type CellProps = { onDevice: (device: CommunityDevice) => void; width: number };

/**
 * Draws a flat's door with the flat's number, or another device with an icon, coloured by its state. A press opens the
 * device. The cell is empty if there is no device.
 */
const Cell = ({ device, onDevice, width }: CellProps & { device: CommunityDevice }) => {
  if (!device.id) return <View style={[styles.cell, { width }]} />;
  const { tone, name } = deviceState(device);
  const room = device.roomNum ?? '';
  return (
    <Press
      aria-label={`${room || device.deviceName || device.deviceIp || ''} ${name}`}
      onPress={() => onDevice(device)}
      style={[styles.cell, { width, backgroundColor: tones[tone].ground, borderColor: tones[tone].text }]}
    >
      {room ? (
        <Text numberOfLines={1} style={[type.note, { color: tones[tone].text }]}>
          {room}
        </Text>
      ) : (
        <Iconfont name="menjin" size={20} color={tones[tone].text} />
      )}
    </Press>
  );
};

const Floor = ({ row, isDoorRow, ...cell }: CellProps & { row?: CommunityRow; isDoorRow?: boolean }) => (
  <View style={[styles.line, isDoorRow && styles.doorLine]}>
    {row?.data.map((device, index) => (
      <Cell key={device.id ?? `${index}`} device={device} {...cell} />
    ))}
  </View>
);

const Name = ({ text, isDoorRow }: { text?: string; isDoorRow?: boolean }) => (
  <View style={[styles.line, isDoorRow && styles.doorLine]}>
    <Text numberOfLines={2} style={type.note}>
      {text}
    </Text>
  </View>
);

const MIN_CELL_WIDTH = 44;
const MAX_CELL_WIDTH = 104;

/** All cells are as wide as the longest flat number needs, so that floors are aligned. */
const cellWidthFor = (units: CommunityBuilding['data']) => {
  const flats = units.flatMap(({ data }) => data.flatMap((row) => row.data));
  const maxLetters = Math.max(0, ...flats.map(({ roomNum }) => lettersOf(`${roomNum ?? ''}`)));
  return Math.min(Math.max(maxLetters * 7 + 12, MIN_CELL_WIDTH), MAX_CELL_WIDTH);
};

/** Draws the front of a building: its staircases side by side, and below them the devices that open the doors. */
export function Building({ building, onDevice }: Omit<CellProps, 'width'> & { building: CommunityBuilding }) {
  const { area, data: units, doorMachineName, controlerName } = building;
  const floorsOf = ({ data }: { data: CommunityRow[] }) => data.filter(({ floor }) => floor !== undefined);
  const [firstUnit] = units;
  const cell = { onDevice, width: cellWidthFor(units) };
  return (
    <Card title={area || '--'} more={<Iconfont name="dalou" size={28} color={Colors.text3} />}>
      <View style={styles.legend}>
        {deviceStates().map(({ name, tone }) => (
          <View key={name} style={styles.state}>
            <View style={[styles.sign, { backgroundColor: tones[tone].ground, borderColor: tones[tone].text }]} />
            <Text style={type.note}>{name}</Text>
          </View>
        ))}
      </View>
      <View style={styles.front}>
        <View style={styles.names}>
          <Name />
          {firstUnit ? floorsOf(firstUnit).map(({ floor }) => <Name key={floor} text={floor} />) : null}
          <Name text={doorMachineName} isDoorRow />
          <Name text={controlerName} isDoorRow />
        </View>
        <ScrollView horizontal contentContainerStyle={styles.units}>
          {units.map(({ unit, data }, index) => (
            <View key={unit ?? index}>
              <View style={styles.line}>
                <Text numberOfLines={2} style={type.label}>
                  {unit ?? `${index + 1}`}
                </Text>
              </View>
              {floorsOf({ data }).map((row) => (
                <Floor key={row.floor} row={row} {...cell} />
              ))}
              <Floor row={data.find(({ doorMachine }) => doorMachine)} isDoorRow {...cell} />
              <Floor row={data.find(({ controler }) => controler)} isDoorRow {...cell} />
            </View>
          ))}
        </ScrollView>
        <View style={styles.wall} />
      </View>
      <View style={styles.foot} />
    </Card>
  );
}

const styles = StyleSheet.create({
  legend: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  state: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  sign: { width: 12, height: 12, borderRadius: 3, borderWidth: 1 },
  front: { flexDirection: 'row' },
  names: { maxWidth: 88, marginRight: space.s },
  units: { gap: space.l },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.xs, height: 44 },
  doorLine: { height: 48 },
  cell: {
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 6,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  wall: { width: 4, marginLeft: space.s, backgroundColor: Colors.line2 },
  foot: { height: 6, marginTop: -space.m, marginHorizontal: -space.s, borderRadius: 3, backgroundColor: Colors.line1 },
});
