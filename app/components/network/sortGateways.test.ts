import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { sortGateways } from './sortGateways';

const devices = (...types: string[]) => types.map((productType) => ({ productType }) as DeviceRecord);

test.each([
  { types: ['GATEWAY', 'GATEWAY'], step: 'removeVU', isWIMExist: false, ifCanSetAC: false },
  { types: ['GATEWAY', 'VUX'], step: 'wanTip', isWIMExist: false, ifCanSetAC: true },
  { types: ['PEQ', 'VUX'], step: 'wanTip', isWIMExist: true, ifCanSetAC: true },
])('gateways $types begin with $step', ({ types, ...expected }) => {
  expect(sortGateways(devices(...types))).toMatchObject(expected);
});
