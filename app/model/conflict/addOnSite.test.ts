import { I18n } from '#/core/text/I18n';
import { type Fault, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { kestroLogin } from '#/services/device/login';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../simulator/world';
import { addOnSite, type SiteNetwork } from './addOnSite';
import type { ConflictDevice } from './ConflictDevice';

const sim = useSimulator();
const line = useFaultyLine(sim, '/lan');
const LNID = 'maplestreet001';
const into: SiteNetwork = { networkName: 'Maple Street Office', password: 'Network-2026' };

const strangers = (toNetworkId: string): ConflictDevice[] =>
  sim.world.devices
    .filter(({ lanId, networkId }) => lanId === 'office' && networkId !== LNID)
    .map(({ serialNumber: sn, productClass: deviceType, networkId }) => ({ sn, deviceType, networkId, toNetworkId }));
const at = (device?: ConflictDevice) => sim.world.devices.find(({ serialNumber }) => serialNumber === device?.sn);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  sim.world.newPhone.ssid = 'MapleStreet';
  into.sid = await kestroLogin('admin', 'Network-2026', 0, { stop: false });
});

test('devices join the network of the Wi-Fi, with the password that they have, or are made free for a new one', async () => {
  const [fresh, moved] = strangers(LNID);
  const wrong = await addOnSite([moved as ConflictDevice], 'wrong', into);
  expect(wrong).toMatchObject({ status: 'ERROR', wrongPassword: true });
  expect(wrong.msg).toContain(I18n.t('domain.passwordError'));
  const unread = await addOnSite([moved as ConflictDevice], 'Branch-2026', { ...into, password: undefined });
  expect(unread.msg).toContain(I18n.t('domain.passwordUnread'));
  expect(at(moved)?.networkId).toBe('oldbranch00001');

  expect(await addOnSite([{ ...(moved as ConflictDevice), toNetworkId: '0' }], 'Branch-2026', into)).toMatchObject({
    status: 'SUCCESS',
  });
  expect(at(moved)).toMatchObject({ networkId: '0', password: 'Branch-2026' });
  expect(await addOnSite([moved as ConflictDevice], 'Branch-2026', into)).toEqual({ status: 'SUCCESS', msg: '' });
  expect(await addOnSite([fresh as ConflictDevice], '', into)).toEqual({ status: 'SUCCESS', msg: '' });
  for (const device of [fresh, moved]) expect(at(device)).toMatchObject({ networkId: LNID, password: 'Network-2026' });

  const gone = { sn: 'gone', deviceType: 'KIV', networkId: '0', toNetworkId: LNID };
  expect((await addOnSite([gone], '', into)).msg).toContain(I18n.t('domain.devUnreachable'));
  expect(await addOnSite([gone], '', { ...into, sid: 'ended' })).toMatchObject({ status: 'ERROR' });
});

test('another device that has taken over the address stays in its network', async () => {
  const named = (name: string) => sim.world.devices.find(({ hostName }) => hostName === name) as Device;
  const [lost, neighbour] = [named('Old branch'), named('Open space')];
  const { ip } = lost;
  lost.ip = neighbour.ip;
  const meant = { sn: lost.serialNumber, deviceType: lost.productClass, networkId: 'oldbranch00001', toNetworkId: '0' };
  expect(await withShortTimeouts(() => addOnSite([meant], 'Network-2026', into))).toMatchObject({ status: 'ERROR' });
  expect(neighbour.networkId).toBe(LNID);
  lost.ip = ip;
});

describe('a line that breaks', () => {
  const oldIdentity = { networkId: 'oldbranch00001', password: 'Branch-2026' };
  const newIdentity = { networkId: LNID, password: 'Network-2026' };
  let moved: ConflictDevice;

  beforeEach(() => {
    const device = sim.world.devices.find(({ hostName }) => hostName === 'Old branch') as Device;
    Object.assign(device, oldIdentity);
    [moved] = strangers(LNID).filter(({ sn }) => sn === device.serialNumber) as [ConflictDevice];
  });
  afterEach(line.mend);

  const add = () => withShortTimeouts(() => addOnSite([moved], oldIdentity.password, into));

  /** From the first write of a module on, each request meets the next fault. */
  const breakAt = (module: string, ...faults: Fault[]) => {
    let hasBegun = false;
    line.fault = ({ data }) => {
      const { module: requestedModule } = (data.params ?? {}) as { module?: string };
      hasBegun ||= requestedModule === module && `${data.method}`.endsWith('.set');
      return hasBegun ? faults.shift() : undefined;
    };
  };

  test.each<[string, Fault]>([
    ['networkId', 'cut'],
    ['networkId', 'lost'],
    ['kestro_password', 'cut'],
    ['kestro_password', 'lost'],
  ])('once, at %s (%s): the device is added all the same', async (module, fault) => {
    breakAt(module, fault);
    expect(await add()).toEqual({ status: 'SUCCESS', msg: '' });
    expect(at(moved)).toMatchObject(newIdentity);
  });

  test('while the device is away for its new network: it is waited for', async () => {
    breakAt('networkId', 'lost', ...Array<Fault>(7).fill('cut'));
    expect(await add()).toEqual({ status: 'SUCCESS', msg: '' });
    expect(at(moved)).toMatchObject(newIdentity);
  });

  test('for good, once the device has done everything: the second try finds it done', async () => {
    breakAt('kestro_password', 'lost', ...Array<Fault>(99).fill('cut'));
    expect(await add()).toMatchObject({ status: 'ERROR', wrongPassword: false });
    line.mend();
    expect(await add()).toEqual({ status: 'SUCCESS', msg: '' });
    expect(at(moved)).toMatchObject(newIdentity);
  });

  test('a device that does not take the password goes back to where it was, so that it is found again', async () => {
    line.fault = ({ data }) => ((data.params as { module?: string }).module === 'kestro_password' ? 'cut' : undefined);
    expect(await add()).toMatchObject({ status: 'ERROR', wrongPassword: false });
    expect(at(moved)).toMatchObject(oldIdentity);
  });
});
