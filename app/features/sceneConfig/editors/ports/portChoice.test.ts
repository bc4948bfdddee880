import { portsOf, type ScenePort } from '#/model/scene/config/SceneSwitch';
import { choiceOf, type PortChoice, pressLanPort, pressSwitchPort, type SwitchRecord } from './portChoice';

const OWN_KEY_ID = 12;
const OWN_MARK = 22;
const cameras = { keyId: 15, vlan: '70', workName: 'Cameras' };

const port = (index: number, change: Partial<ScenePort> = {}): ScenePort => ({
  port: index,
  order: index + 1,
  alias: `Gi${index + 1}`,
  vlan: 1,
  portSelectStatus: -1,
  ...change,
});
const switchWith = (serialNumber: string, ...ports: ScenePort[]): SwitchRecord => ({
  serialNumber,
  loqPortsList: [{ slot: '1', status: 'ON', data: [ports] }],
});
const choice = (change: Partial<PortChoice>): PortChoice =>
  choiceOf({ itemKeyId: OWN_KEY_ID, loqDevList: [], vuPortSelected: [], lanPortIdList: [], ...change });
const marks = ({ loqDevList }: PortChoice) =>
  loqDevList.map((device) => portsOf(device).map(({ portSelectStatus }) => portSelectStatus));
const hung = (parentSn: string, parentPortId: number) => [{ parentSn, parentPortId, name: 'Old switch' }] as never;

describe('LAN ports of a gateway', () => {
  test('one port always stays free', () => {
    let current = choice({ vuPortSelected: [-1, -1, -1, 25] });
    for (const position of [0, 1]) current = pressLanPort(current, position)?.choice ?? current;
    expect(current).toMatchObject({ vuPortSelected: [OWN_MARK, OWN_MARK, -1, 25], hasSelectOnePort: true });
    expect(pressLanPort(current, 2)).toBeUndefined();
  });

  test('an unmanaged device is dropped with its port', () => {
    const current = choice({ vuPortSelected: [OWN_MARK, -1], virtualDevSelected: hung('GW', 1) });
    expect(pressLanPort(current, 0, 'GW')).toMatchObject({
      choice: { vuPortSelected: [-1, -1], hasSelectOnePort: false, virtualDevSelected: [] },
      dropped: [{ name: 'Old switch' }],
    });
  });
});

describe('ports of switches', () => {
  // A port with two sockets is listed twice.
  const takenPort = port(3, { vlan: 70, portSelectStatus: 25 });
  const current = choice({ loqDevList: [switchWith('A', takenPort, port(4), takenPort), switchWith('B', takenPort)] });

  test('a port moves from another item to this one, and back again', () => {
    const result = pressSwitchPort(current, 'A', takenPort, [cameras]);
    expect(result).toMatchObject({ choice: { hasSelectOnePort: true }, takenFrom: { item: cameras } });
    expect(marks(result.choice)).toEqual([[OWN_MARK, -1, OWN_MARK], [25]]);
    const ownPort = { ...takenPort, portSelectStatus: OWN_MARK };
    expect(marks(pressSwitchPort(result.choice, 'A', ownPort, [cameras]).choice)).toEqual(marks(current));
    expect(marks(pressSwitchPort(result.choice, 'A', ownPort, []).choice)).toEqual([[-1, -1, -1], [25]]);
  });

  test('the former item is named only if the port is still in its VLAN', () => {
    expect(pressSwitchPort(current, 'A', { ...takenPort, vlan: 1 }, [cameras]).takenFrom).toEqual({ item: undefined });
    expect(pressSwitchPort(current, 'A', port(4), [cameras]).takenFrom).toBeUndefined();
  });

  test('a switch without a panel is left out', () => {
    expect(choice({ loqDevList: [{ serialNumber: 'C' }] }).loqDevList).toEqual([]);
  });
});
