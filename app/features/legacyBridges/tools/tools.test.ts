import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { atOlderBridge } from '../projects/olderBridge';
import { checkLinks, isUnable, type LinkMark, targetsOf } from './checkLinks';
import { isLocked } from './isLocked';
import { pingFrom } from './pingFrom';
import { pairCodeOf } from './readSettings';

const sim = useSimulator({ site: 'bridges', speed: 20 });
const HEAD = '16:B9:60:00:3C:31';

test('the bridge whose Wi-Fi the phone is on pings one address after the other', async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  sim.world.newPhone.ssid = '@Tolvar-b3C31';
  const { ip } = sim.world.devices.find(({ mac }) => mac === HEAD) as Device;
  const bridge = { sn: '', mac: HEAD, role: 'AP', ip, validCameraIP: ['192.168.62.101', '192.168.62.201'] };
  const dynamic = { ...bridge, mac: '16:B9:60:00:3C:32', ip: '动态获取' };
  const targets = [bridge, dynamic].flatMap(targetsOf);
  expect(targets.map(isUnable)).toEqual([false, false, false, true, true, true]);

  const ping = (address: string) => pingFrom((work) => atOlderBridge({ mac: HEAD }, work), address);
  const able = targets.filter((target) => !isUnable(target));
  const marks: [number, LinkMark][] = [];
  const tell = ({ camera }: { camera: number }, mark: LinkMark) => void marks.push([camera, mark]);
  expect(await checkLinks(ping, able, tell, { stop: false })).toMatchObject([{ ip: '192.168.62.201' }]);
  expect(marks).toEqual([
    [0, 'checking'],
    [0, 'success'],
    [1, 'checking'],
    [1, 'success'],
    [2, 'checking'],
    [2, 'fail'],
  ]);

  // If the pinging bridge doesn't answer, the others aren't judged.
  marks.length = 0;
  const gone = () => Promise.reject(new Error('gone'));
  await expect(checkLinks(gone, able, tell, { stop: false })).rejects.toThrow('gone');
  expect(marks).toEqual([
    [0, 'checking'],
    [0, 'waiting'],
  ]);
  expect(await checkLinks(gone, able, tell, { stop: true })).toEqual([]);
});

test('the lock and the pairing code of a bridge', () => {
  expect(['Locked', 'Open', undefined].map((lock) => isLocked({ lock }))).toEqual([true, false, false]);
  expect(pairCodeOf('@Tolvar-kiv-A1B2')).toEqual({ pairCode: 'A1B2' });
  expect(pairCodeOf('@Tolvar-wds')).toEqual({ pairCode: 'Standard' });
  expect(pairCodeOf('Yard')).toEqual({ rootSsid: 'Yard' });
});
