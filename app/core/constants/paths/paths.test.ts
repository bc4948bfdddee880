import { customizeQrCode } from './customizeQrCode';
import { nimbo4Path } from './nimbo4Path';
import { nimboPath } from './nimboPath';
import { userManagement } from './userManagement';

const builders = Object.entries({ ...nimboPath, ...nimbo4Path, ...userManagement, ...customizeQrCode }).flatMap(
  ([name, path]) => (typeof path === 'function' ? [[name, path as (...values: string[]) => string] as const] : []),
);

test('no value can end a path or begin another value', () => {
  const text = `a&b#c/d?e'f"g h\n=%`;
  const encoded = 'a%26b%23c%2Fd%3Fe%27f%22g%20h%0A%3D%25';
  const fill = (value: string) => Array(5).fill(value) as string[];
  for (const [name, path] of builders) {
    expect([name, path(...fill(text)).replaceAll(encoded, 'x')]).toEqual([name, path(...fill('x'))]);
    const address = new URL(path(...fill('..')), 'http://cloud').pathname;
    expect([name, address.replaceAll('%252E%252E', 'x')]).toEqual([name, path(...fill('x')).split('?')[0]]);
  }
});

test('texts that callers encode are not encoded again', () => {
  expect(nimboPath.getWiFiPortalInfo('Caf%C3%A9+No%201', 1, 2, 3)).toContain('=Caf%C3%A9+No%201&group_id=1');
  expect(customizeQrCode.generateQrCode(encodeURIComponent('http://a/?p=1&q=é'), 200, 200)).toContain(
    '=http%3A%2F%2Fa%2F%3Fp%3D1%26q%3D%C3%A9&width=200',
  );
});
