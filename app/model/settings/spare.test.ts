import { onSite } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import * as spare from './spare';

const sim = useSimulator({ speed: 20 });
const HERE = '192.168.10.1';

test('a gateway gets new lines and LANs at any address, keeps the rest, and says when its session has ended', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  sim.world.newPhone.ssid = 'MapleStreet';
  const network = await onSite(sim, 'maplestreet001');
  const { wan = [], lan = [], ...before } = await spare.kestroTunnelGetWan(HERE, network);
  expect(network.wanInfo).toEqual(wan[0]);
  await spare.kestroTunnelSetWanAndLan(HERE, network, { wan, lan: [{ ...lan[0], limit: '99' }] });
  expect(network.wanInfo).toEqual(wan);
  const after = await spare.kestroTunnelGetWan(HERE, network);
  expect(after).toMatchObject({ wan, lanNum: '1', lan: [{ limit: '99' }], wanName: before.wanName });
  await expect(spare.kestroTunnelSetWanAndLan(HERE, network, { wan } as never)).rejects.toThrow();

  const sid = network.kestroUserToken;
  expect(await spare.kestroTunnelGetVlanPort(HERE, sid)).toMatchObject({ code: 0, data: expect.anything() });
  expect(await spare.kestroTunnelAddPolicyRoute(HERE, 'gone', {})).toMatchObject({ code: -1, msg: /^Error: / });
  await expect(spare.kestroTunnelGetMllb(HERE, 'gone')).rejects.toThrow(/session|log/i);
});
