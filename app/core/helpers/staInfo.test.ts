import { configure, settings } from '#/core/settings';
import { transformStaInfo } from './staInfo';

const { edition } = settings;
afterEach(() => void configure({ edition }));

const mac = '0200.0000.00ab';
const macText = '02:00:00:00:00:AB';
const nameOf = (record: object, fromNimbo: boolean) => transformStaInfo({ mac, ...record }, fromNimbo).aliasNameShow;

test.each([
  [{ alias: 'Ann', name: 'phone' }, true, 'Ann'],
  [{ alias: '', name: 'phone' }, true, 'phone'],
  [{ name: 'UNKNOWN device' }, true, macText],
  [{ hostName: 'laptop', alias: 'Ann' }, false, 'laptop'],
  [{ hostName: '*' }, false, macText],
  [{ hostName: '-' }, false, macText],
  [{}, false, macText],
])('%j from the cloud %p is called %s', (record, fromNimbo, name) => {
  expect(nameOf(record, fromNimbo)).toBe(name);
});

test('cloud and device tell addresses, times and rates differently', () => {
  const sta = {
    mac,
    ip: '1.1.1.1',
    activeTime: 60,
    uplinkRate: 3,
    downlinkRate: 0,
    flowUp: 1536,
    clientType: 'wireless',
  };
  const fromDevice = { ipT: '', activeTimeT: 60000, uplinkRateT: '1.5K', downlinkRateT: '0', staType: '', rssi: '' };
  expect(transformStaInfo(sta, false)).toMatchObject(fromDevice);
  const fromNimbo = { ipT: '1.1.1.1', activeTimeT: 60, downlinkRateT: '0', staType: 'wireless' };
  configure({ edition: 'intl' });
  expect(transformStaInfo(sta, true)).toMatchObject({ ...fromNimbo, uplinkRateT: '3' });
  configure({ edition: 'default' });
  expect(transformStaInfo(sta, true)).toMatchObject({ ...fromNimbo, uplinkRateT: '3K' });
});
