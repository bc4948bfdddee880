import { type AddressForm, changedAddress, formFault, withGateway } from './addressForm';
import { channelUse, rssiLevel } from './bridgeFigures';
import { kilometresOf } from './configEntries';
import { isSameWifi, mgrWifiFaults } from './mgrWifi';

const form: AddressForm = {
  ipType: 'static',
  ip: '192.168.1.10',
  mask: '255.255.255.0',
  gateway: '192.168.1.1',
  dns: '8.8.8.8 1.1.1.1',
};

test.each<[string | undefined, Partial<AddressForm>]>([
  [undefined, {}],
  [undefined, { dns: '' }],
  [undefined, { gateway: '192.168.2.1', mask: '255.255.0.0' }],
  [undefined, { ipType: 'dynamic', ip: '', mask: 'none' }],
  // The form fills in the network's first address as the gateway, also for the bridge that has it.
  [undefined, withGateway({ ...form, ip: '192.168.1.1', gateway: '' }, form)],
  ['pleaseFillIp', { ip: '', mask: '' }],
  ['fillSubnetMask', { ip: 'none', mask: '' }],
  ['fillGateway', { gateway: '' }],
  ['ipIllegal', { ip: '192.168.1.256' }],
  ['subnetMaskNotValid', { mask: '255.0.255.0' }],
  ['defaultGatewayNotValid', { gateway: '192.168.1' }],
  ['ipAddrBrocastError', { ip: '192.168.1.0' }],
  ['gatewayBrocastError', { gateway: '192.168.1.255' }],
  ['addressGatewayBeTheSameNetwork', { gateway: '192.168.2.1' }],
  ['dnsAddressIllegal', { dns: '8.8.8.8,1.1.1.1' }],
  ['dnsAddressIllegal', { dns: '8.8.8.8  1.1.1.1' }],
])('an address: %s', (fault, change) => {
  expect(formFault({ ...form, ...change })?.text.split('.')[1]).toBe(fault);
});

test('the gateway follows the address until the user chooses one', () => {
  const moved = { ...form, ip: '10.1.2.3', mask: '255.0.0.0' };
  expect(withGateway(moved, form).gateway).toBe('10.0.0.1');
  expect(withGateway({ ...moved, gateway: '' }, form).gateway).toBe('10.0.0.1');
  expect(withGateway({ ...moved, gateway: '10.9.9.9' }, form).gateway).toBe('10.9.9.9');
  expect(withGateway({ ...form, ip: '10.1.' }, form).gateway).toBe(form.gateway);
});

test('a change to a static address writes the whole form, any other only what was changed', () => {
  const moved = { ...form, ip: '192.168.1.11' };
  expect(changedAddress(moved, form)).toEqual({ ip: moved.ip });
  expect(changedAddress(form, { ...form, ipType: 'dynamic' })).toEqual(form);
});

test('figures of a bridge', () => {
  expect([-71, -70, -60, '-50', undefined].map(rssiLevel)).toEqual([1, 2, 3, 4, undefined]);
  expect([128, '255', undefined].map(channelUse)).toEqual(['50\u00a0%', '100\u00a0%', '0\u00a0%']);
  expect([2500, '2400', 'auto'].map(kilometresOf)).toEqual(['3', '2', 'auto']);
});

test('a Wi-Fi to manage bridges by', () => {
  const wifi = { isOpenWifi: true, ssidName: 'Yard', password: '', isHideWifi: false };
  expect(mgrWifiFaults(wifi)).toEqual({});
  expect(mgrWifiFaults({ ...wifi, ssidName: '', password: 'short' })).toEqual({
    ssidName: expect.any(String),
    password: expect.any(String),
  });
  const off = { ...wifi, isOpenWifi: false, ssidName: '' };
  expect(mgrWifiFaults(off)).toEqual({});
  expect([isSameWifi(off, { ...off, ssidName: 'Yard' }), isSameWifi(off, wifi)]).toEqual([true, false]);
});
