import { I18n } from '#/core/text/I18n';
import { kestroLogin } from '#/services/device/login';
import { useSimulator } from '#/testing/simulator';
import { addOnSite, type SiteNetwork } from './addOnSite';
import type { ConflictDevice } from './ConflictDevice';

const sim = useSimulator();
const LNID = 'maplestreet001';
const into: SiteNetwork = { networkName: 'Maple Street Office', password: 'Network-2026' };

const strangers = (toNetworkId: string): ConflictDevice[] =>
  sim.world.devices
    .filter(({ lanId, networkId }) => lanId === 'office' && networkId !== LNID)
    .map(({ serialNumber: sn, productClass: deviceType, networkId }) => ({ sn, deviceType, networkId, toNetworkId }));
const at = (one?: ConflictDevice) => sim.world.devices.find(({ serialNumber }) => serialNumber === one?.sn);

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
  expect(at(moved)?.networkId).toBe('oldbranch00001');

  expect(await addOnSite([{ ...(moved as ConflictDevice), toNetworkId: '0' }], 'Branch-2026', into)).toMatchObject({
    status: 'SUCCESS',
  });
  expect(at(moved)).toMatchObject({ networkId: '0', password: 'Branch-2026' });
  expect(await addOnSite([moved as ConflictDevice], 'Branch-2026', into)).toEqual({ status: 'SUCCESS', msg: '' });
  expect(await addOnSite([fresh as ConflictDevice], '', into)).toEqual({ status: 'SUCCESS', msg: '' });
  for (const one of [fresh, moved]) expect(at(one)).toMatchObject({ networkId: LNID, password: 'Network-2026' });

  const gone = { sn: 'gone', deviceType: 'KIV', networkId: '0', toNetworkId: LNID };
  expect((await addOnSite([gone], '', into)).msg).toContain(I18n.t('domain.devUnreachable'));
  expect(await addOnSite([gone], '', { ...into, sid: 'ended' })).toMatchObject({ status: 'ERROR' });
});
