import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { type Address, AddressFields, addressFault } from './AddressFields';

const validAddress: Address = { ip: '10.1.2.3', mask: '255.255.255.0', gateway: '10.1.2.1', dns: '9.9.9.9' };

test.each<[Partial<Address>, string]>([
  [{}, ''],
  [{ ip: '10.1.2', gateway: '' }, 'ip invalid'],
  [{ ip: '10.1.2.0', mask: '255.0.255.0' }, 'mask invalid'],
  [{ ip: '10.1.2.0', dns: '' }, 'dns invalid'],
  [{ ip: '10.1.2.0', dns: undefined }, 'ip reserved'],
  [{ ip: '127.0.0.1' }, 'ip reserved'],
  [{ gateway: '10.1.2.255' }, 'gateway reserved'],
  [{ gateway: '10.1.3.1' }, 'gateway apart'],
  [{ gateway: '10.1.2.3' }, 'gateway same'],
])('%j: %s', (changes, expected) => {
  const { name, fault } = addressFault({ ...validAddress, ...changes }) ?? {};
  expect([name, fault].filter(Boolean).join(' ')).toBe(expected);
});

test('a form may allow faults that others report', () => {
  expect(addressFault({ ...validAddress, ip: '10.1.2.0', gateway: '10.1.9.1' }, ['reserved', 'apart'])).toBeUndefined();
});

let address = { ...validAddress, mask: '255.255.254.0' };

function Form() {
  const [value, setValue] = useState<Address>(address);
  address = { ...address, ...value };
  return <AddressFields value={value} onChange={setValue} />;
}

test('typing an address in another subnet changes mask and gateway, typing one in the same subnet does not', () => {
  render(<Form />);
  const type = (...texts: string[]) => {
    fireEvent(screen.getByDisplayValue(address.ip), 'focus');
    for (const text of texts) fireEvent.changeText(screen.getByDisplayValue(address.ip), text);
  };
  type('10.1.2.3');
  expect(address.mask).toBe('255.255.254.0');
  // Typing it passes through an address in another subnet.
  type('10.1.23.9', '10.1.3.9');
  expect(address).toEqual({ ...validAddress, ip: '10.1.3.9', mask: '255.255.254.0' });
  type('172.16.5.', '172.16.5.9');
  expect(address).toEqual({ ip: '172.16.5.9', mask: '255.255.255.0', gateway: '172.16.5.1', dns: '9.9.9.9' });
});

test.each([
  [{}, { mask: '255.255.255.0', gateway: '203.0.113.1' }],
  [{ mask: '255.255.255.192' }, { mask: '255.255.255.192', gateway: '203.0.113.65' }],
  [{ gateway: '203.0.113.65' }, { mask: '255.255.255.0', gateway: '203.0.113.65' }],
])('what was typed before the address stays: %j', (typedFields, expectedFields) => {
  address = { ip: '', mask: '', gateway: '', ...typedFields };
  render(<Form />);
  const [ip] = screen.getAllByDisplayValue('');
  fireEvent(ip as never, 'focus');
  fireEvent.changeText(ip as never, '203.0.113.77');
  expect(address).toMatchObject(expectedFields);
});
