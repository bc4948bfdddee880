import type { SwitchPort } from '#/services/switch/SwitchPort';
import { checkAllowVlan, expandVlanList, toraExNumVlan } from '#/services/switch/vlanText';
import { isCanSetPortTogether, isSetMediaType, portSpeedOptions } from './portRules';
import { type SortMap, sortDataByValue, sortMapBase } from './sortPorts';
import { _getVLanConfig, type SetPortMap } from './spare';

const port = (fields: Partial<SwitchPort>): SwitchPort => ({ port: 0, order: 1, alias: 'Gi1', ...fields });

test('lists of VLANs', () => {
  for (const good of ['1-4094', '1,10,20-30', '30-20', 7, '10 \n']) expect(checkAllowVlan(good).success).toBe(true);
  for (const bad of ['', '0', '4095', '01', '1-2-3', '1,,2', '10,', ' 1'])
    expect(checkAllowVlan(bad).success).toBe(false);
  expect(expandVlanList('5,1-3,0')).toEqual([1, 2, 3, 5]);
  expect(toraExNumVlan([3, '1', 2, 5, 2])).toBe('1-3,5');
});

test('what a change of VLANs writes', () => {
  const change = (type: [string, string], vlan: [string, string], list: [string, string]) => {
    const entries = Object.entries({ vlanType: type, vlan, vlanList: list });
    const changes: SetPortMap = new Map(entries.map(([key, [oldValue, newValue]]) => [key, { oldValue, newValue }]));
    return _getVLanConfig(changes);
  };
  const longer = change(['Trunk', ''], ['1', ''], ['1-3', '1-3,5']);
  expect(longer).toEqual({ isNeedConfig: true, isIllegal: false, vlanId: '1', vlanIdList: [1, 2, 3, 5] });
  expect(change(['Access', 'Trunk'], ['1', ''], ['1', '1']).isIllegal).toBe(true);
  expect(change(['Trunk', 'Access'], ['1', '20'], ['1-3', '1-3'])).toMatchObject({ vlanId: '20', vlanIdList: [20] });
  expect(change(['Access', ''], ['1', ''], ['1', '1'])).toMatchObject({ isNeedConfig: false, vlanIdList: [] });
});

test('a group is set alone and whole', () => {
  const group = (order: number, aggregate_port: number) => port({ order, aggregate_port });
  expect(isCanSetPortTogether([group(3, 2), group(4, 2)], group(5, 2)).isCanSet).toBe(true);
  expect(isCanSetPortTogether([group(3, 2), group(4, 2)], group(7, 1)).notCanMsg).toContain('3, 4');
  expect(isCanSetPortTogether([group(3, -1)], group(7, 1)).notCanMsg).toContain('7');
  expect(isSetMediaType(port({ switchPortEnable: 'false' }), 'off')).toEqual({ success: false, msg: 'off' });
  expect(isSetMediaType(port({ media_flag: 1, media_type: 1, media_type_real: 2 })).success).toBe(false);
});

test('speeds', () => {
  const speeds = (portName: string, narrow: boolean, only: boolean, productClass = '') =>
    portSpeedOptions(port({ portName }), narrow, only, { productClass }, true).map(
      ({ name, key }) => name + key.at(-1),
    );
  expect(speeds('Tw0/1', true, false)).toEqual(['Auto0', '20G1']);
  expect(speeds('Xe1', false, false)).toEqual(['Auto0', '10M1', '100M2']);
  expect(speeds('Gi5', true, true)).toEqual(['Auto0', '1000M2']);
  expect(speeds('Te25', true, false, 'FEP224')).toEqual(['Auto0', '1000M1']);
});

test('a column sorts down, then up; the ports always up', () => {
  const rows = [1, 3, 2].map((order) => ({ port: order, inBits: order }));
  const marks: SortMap = structuredClone(sortMapBase);
  const order = (column: 'port' | 'inBits') => sortDataByValue(column, rows, marks).portArray.map((row) => row.port);
  expect([order('inBits'), order('inBits'), order('port')]).toEqual([
    [3, 2, 1],
    [1, 2, 3],
    [1, 2, 3],
  ]);
  expect(marks.inBits?.newValue).toBe('');

  const rates = ['9.5', '--', '100.2', '12'].map((outBits) => ({ port: 0, outBits }));
  const byRate = () => sortDataByValue('outBits', rates, marks).portArray.map(({ outBits }) => outBits);
  expect([byRate(), byRate()]).toEqual([
    ['100.2', '12', '9.5', '--'],
    ['9.5', '12', '100.2', '--'],
  ]);
});
