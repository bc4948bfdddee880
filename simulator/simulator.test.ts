/// <reference types="node" />
import http from 'node:http';
import { encipher } from './cipher';
import { toFactory } from './device/life';
import { giveNetworkId } from './device/state';
import { applyMacFilters } from './macFilter';
import { type Simulator, startSimulator } from './start';
import type { Device, Doc, Lan } from './world';

/**
 * Drives a whole simulator over real HTTP and checks that the cloud, the devices and the phones
 * agree on one world. Before each test a new simulator starts, because the tests change its
 * passwords, Wi-Fi names and networks. Requests go through `send`: `logIn` and `runCommand` build
 * on it for devices, `signIn` for the cloud. Some tests also read or change `sim.world` directly,
 * and wait on its clock for things that take time. The last test calls the world's functions
 * without any request.
 */
let sim: Simulator;
beforeEach(async () => {
  sim = await startSimulator({ speed: 100 });
});
afterEach(() => sim.close());

/**
 * Resolves with the parsed reply whatever its HTTP status, so a refusal shows only in the reply's
 * `code`. An empty reply becomes null. When the simulator breaks off the connection the promise
 * rejects, which is what the tests with `rejects.toThrow()` look for. No content type is set, as
 * `parseBody` tries JSON first anyway.
 */
const send = (method: string, path: string, body?: unknown, headers: Record<string, string> = {}): Promise<Doc> =>
  new Promise((resolve, reject) => {
    const request = http.request(`${sim.url}${path}`, { method, headers }, (reply) => {
      const parts: Buffer[] = [];
      reply.on('data', (part) => parts.push(part));
      reply.on('end', () => resolve(JSON.parse(Buffer.concat(parts).toString() || 'null')));
    });
    request.on('error', reject);
    request.end(body === undefined ? undefined : JSON.stringify(body));
  });

const API = '/cgi-bin/luci/api';
/**
 * `host` is `<address>/<port>`, the form that `answerDevice` takes apart. `phone` becomes the
 * `x-phone` header, so the same address can lead to another device for another phone. The password
 * is enciphered with the world's own key. A successful login has the session in `data.sid`.
 */
const logIn = (password: string, host = '192.168.110.1/80', phone = 'phone') =>
  send(
    'POST',
    `/lan/${host}${API}/auth`,
    { method: 'login', params: { username: 'admin', encry: true, password: encipher(password, sim.world.deviceKey) } },
    { 'x-phone': phone },
  );
/**
 * Sends one command within a session of `logIn`. `host` and `phone` must be those of the login, or
 * the command may reach a device that doesn't know the `sid`. Without `data` the field is missing
 * from the JSON, since `JSON.stringify` drops undefined values.
 */
const runCommand = (
  sid: string,
  method: string,
  module: string,
  data?: unknown,
  host = '192.168.110.1/80',
  phone = 'phone',
) =>
  send(
    'POST',
    `/lan/${host}${API}/cmd?auth=${sid}`,
    { method, params: { device: 'mobile', module, data } },
    { 'x-phone': phone },
  );

/**
 * Logs in anew on each call and returns a key of its own, with functions bound to that key. The
 * route given to `ask` must end with `?` or `&`, because `access_token=` is put straight behind
 * it: `/networks/warnings?` becomes `/networks/warnings?access_token=`.
 */
const signIn = async (account = 'installer@example.com') => {
  const { key } = await send('POST', '/cloud/cx/login/password', { account, password: 'Network-2026' });
  const sendToCloud = (method: string, route: string, data?: unknown) =>
    send('POST', `/cloud/cx/proxy/nimbo/key/${key}`, { method, route: `${route}access_token=`, data });
  const listNetworks = async () =>
    (await send('POST', `/cloud/cx/networks/list/key/${key}`, { page: 1, perPage: 200, devTypeDetail: true }))
      .groupList as Doc[];
  return { key, ask: sendToCloud, list: listNetworks };
};

test('the Wi-Fi that a phone has joined decides which device answers', async () => {
  const { world } = sim;
  const join = (ssid: string) => send('POST', '/phone/wifi/join', { ssid }, { 'x-phone': 'second' });

  expect((await join('@Tolvar-m7F3A')).result).toBe('joined');
  const { data } = await logIn(world.factoryPassword, '192.168.110.1/80', 'second');
  const newDevice = await runCommand(data.sid, 'devSta.get', 'networkId', undefined, '192.168.110.1/80', 'second');
  expect(newDevice.data.networkId).toBe('0');

  const hotel = await logIn('Network-2026');
  expect((await runCommand(hotel.data.sid, 'devSta.get', 'sysinfo')).data.product_class).toBe('VU50-P');
  // Nothing answers at this address for this phone, so the connection is broken off instead of a
  // reply being sent.
  await expect(logIn('x', '192.168.77.7/80')).rejects.toThrow();
});

test('a phone is a client of a new place while it is there, unless it is kept out', async () => {
  const { world } = sim;
  const ask = (path: string, body: object = {}) => send('POST', `/phone/${path}`, body, { 'x-phone': 'mother' });
  // A function rather than a list, so that each check sees the clients as they are at that moment.
  const listed = () => world.clients.filter(({ lanId }) => lanId === 'new-router');
  await ask('wifi/join', { ssid: '@Tolvar-m2B90' });
  expect(listed()).toMatchObject([{ kind: 'phone', ssid: '@Tolvar-m2B90', online: true }]);
  const place = world.lans.find(({ id }) => id === 'new-router') as Lan;
  // The same list, with the phone's own MAC address, is used first to keep it out and then to let
  // it in. The order matters: `allow` must bring back a phone that `deny` has put off the Wi-Fi,
  // without it joining again. The entry also has to stay among the clients while offline, as the
  // second list is made from it.
  for (const type of ['deny', 'allow']) {
    place.documents.wirelessMacFilter = { type, macList: listed().map(({ mac }) => ({ mac })) };
    applyMacFilters(world, place);
    // Compares the place's view with the phone's own: `deny` must give `[false, false]` and
    // `allow` `[true, true]`.
    expect([listed()[0]?.online, !!(await ask('wifi')).ssid]).toEqual([type === 'allow', type === 'allow']);
  }
  await ask('wifi/leave');
  // Leaving keeps the client in the list and only marks it offline.
  expect(listed()).toMatchObject([{ online: false }]);
});

test('a wrong password is refused and counted, then the device locks itself', async () => {
  const replies: Doc[] = [];
  for (let i = 0; i < 10; i++) replies.push(await logIn('wrong'));
  // The first wrong password gets `code` 0 and no error text, so a caller has to look for
  // `data.sid` to know whether it is logged in.
  expect(replies[0]).toEqual({ code: 0 });
  // Index 4 is the fifth attempt. Its text says that 5 attempts are left, out of 10; the tenth
  // reply says that there were too many failures.
  expect(replies[4]?.error).toContain('还剩下5次尝试机会');
  expect(replies[9]?.error).toContain('失败次数超限');
  // While the device is locked even the right password is refused. After 61 seconds on the world's
  // clock it works again.
  expect((await logIn('Network-2026')).code).toBe(1);
  await sim.world.clock.wait(61000);
  expect((await logIn('Network-2026')).data.sid).toBeTruthy();
});

test('a restarted device is away, comes back, and has forgotten its sessions', async () => {
  const { data } = await logIn('Network-2026');
  await runCommand(data.sid, 'devSta.set', 'devReboot', { sn: [sim.world.lans[0]?.mainSn] });
  await expect(logIn('Network-2026')).rejects.toThrow();
  await sim.world.clock.wait(45000);
  // Uses the `sid` from before the restart on purpose. The device answers again, but with `code` 2
  // for a session that it no longer knows.
  expect((await runCommand(data.sid, 'devSta.get', 'sysinfo')).code).toBe(2);
});

test('the alarm of a device that goes off soon after its start is not in the future', async () => {
  const device = sim.world.devices.find(({ lanId }) => lanId === 'office') as Device;
  // Changes the world directly: the device is off, though it started only at this moment. The
  // query below ends at the present, so finding its one alarm shows that the alarm isn't dated
  // later than that.
  Object.assign(device, { status: 'OFF', startTime: sim.world.clock.now() });
  const { ask } = await signIn();
  const { logList } = await ask('POST', '/networks/warnings?', {
    sn: device.serialNumber,
    endTime: sim.world.clock.now(),
  });
  expect(logList).toHaveLength(1);
});

test('the cloud turns away unknown keys and the networks of other tenants', async () => {
  // Ends in the middle of the query, so that each use can add a group id and the `&` that `ask`
  // needs.
  const route = '/service/api/ovra/device/masters?group_id=';
  const refusal = await send('POST', '/cloud/cx/proxy/nimbo/key/none', {
    method: 'GET',
    route: `${route}1&access_token=`,
  });
  expect(refusal).toMatchObject({ code: 2, msg: expect.stringContaining('missing') });

  const { ask, list } = await signIn();
  const shared = (await ask('GET', '/service/api/network/cooperate/share/list?')).groups[0];
  // The same request is made twice, before and after the switch of tenant. First it is refused
  // with `code` 19, then it finds the one master device. So access depends on the tenant that the
  // login works in, not just on the account.
  expect((await ask('GET', `${route}${shared.groupId}&`)).code).toBe(19);
  expect((await ask('GET', `/service/api/org/account/switch/${shared.tenantId}?`)).code).toBe(0);
  expect((await ask('GET', `${route}${shared.groupId}&`)).masterCount).toBe(1);
  expect((await list()).map(({ name }) => name)).toEqual(['Old Town Café']);

  const home = sim.world.networks.find(({ name }) => name === 'Birch Road 7');
  // An account can't switch to just any tenant: this one is refused, and the login stays in the
  // tenant that it had.
  expect((await ask('GET', `/service/api/org/account/switch/${home?.tenantId}?`)).code).toBe(19);
  // The user's other phone, with a login of its own, stays in its tenant.
  expect(await (await signIn()).list()).toHaveLength(5);
  // The first login still sees its single network while the new one sees 5, so the tenant is kept
  // for a key and not for an account.
  expect(await list()).toHaveLength(1);
});

test('a change through one interface shows in the others', async () => {
  const { key, ask, list } = await signIn();
  const hotel = (await list()).find(({ name }) => name === 'Harbor View Hotel') as Doc;
  const { data } = await logIn('Network-2026');
  // Reads the whole document, changes one name and writes all of it back, so that the other
  // settings are sent along unchanged.
  const wireless = (await runCommand(data.sid, 'acConfig.get', 'wireless')).data;
  wireless.ssidList[0].ssidName = 'Harbor-New';
  await runCommand(data.sid, 'acConfig.set', 'wireless', wireless);

  const wifi = await send('GET', `/cloud/cx/networks/${hotel.groupId}/wifi?accessKey=${key}`);
  expect(wifi.list[0].ssidName).toBe('Harbor-New');
  // The cloud shows the new name at once, but the phone's scan is only checked after 6 seconds on
  // the world's clock.
  await sim.world.clock.wait(6000);
  const receivedWifis = await send('POST', '/phone/wifi/scan');
  expect(receivedWifis.map(({ SSID }: Doc) => SSID)).toContain('Harbor-New');

  const { deviceList } = await ask('GET', `/service/api/ovra/device/masters?group_id=${hotel.groupId}&`);
  const line = `dev_config set -m hostName '{"name": "Main gateway"}'`;
  // The command runs as a job: this reply has only its id, and the output is fetched with that id
  // after a wait. The `response` in it is JSON as text, so it is parsed once more.
  const { jobId } = await ask('POST', '/service/api/maint/web_cli_echo?', {
    snList: [deviceList[0].serialNumber],
    command: [line],
  });
  await sim.world.clock.wait(2000);
  const { webCliEchoList } = await ask('GET', `/service/api/maint/web_cli_echo/list?jobId=${jobId}&`);
  expect(JSON.parse(webCliEchoList[0].cliResponseList[0].response).result).toBe('success');
  expect((await runCommand(data.sid, 'devSta.get', 'sysinfo')).data.hostName).toBe('Main gateway');
});

test('a tunnel leads to the same device, with a password that only it can read', async () => {
  const { ask } = await signIn();
  const sn = sim.world.lans.find(({ id }) => id === 'office')?.mainSn;
  const { data: tunnel } = await ask('POST', '/service/api/tunnel/create?', {
    sn,
    remoteService: 'HTTPS',
    vaildTime: 1,
  });
  // The tunnel isn't ready at once. Its address, port and password are read after the wait, when
  // `finish` is true.
  await sim.world.clock.wait(3000);
  const { data } = await ask('POST', '/service/api/tunnel/app_get_tunnel?', { sn, tunnelId: tunnel.id });
  expect(data).toMatchObject({ finish: true, failCode: 0 });
  // `webPwd` is passed on as it came, without `encipher`, as it already has the form that the
  // device's login accepts.
  const body = { method: 'login', params: { username: 'admin', encry: true, password: data.webPwd } };
  // Sent by the default phone. `answerDevice` looks for a tunnel before it looks at the phone's
  // Wi-Fi, so the phone needn't be in the office. The device's pages for port 80 answer, whatever
  // the tunnel's port is.
  const { data: session } = await send('POST', `/lan/${data.ip}/${data.port}${API}/auth`, body);
  expect(
    (await runCommand(session.sid, 'devSta.get', 'sysinfo', undefined, `${data.ip}/${data.port}`)).data.serial_num,
  ).toBe(sn);
  await ask('POST', '/service/api/tunnel/destroy?', { tunnelId: data.tunnelId });
  await expect(send('POST', `/lan/${data.ip}/${data.port}${API}/auth`, body)).rejects.toThrow();
});

test('new devices become a network that the cloud then lists', async () => {
  const host = '192.168.110.1/80';
  sim.world.newPhone.ssid = '@Tolvar-m7F3A';
  // Logs in again for each command, because the first one changes the password: the factory
  // password works once, then `Fresh-2026` is needed.
  const run = async (password: string, module: string, data: unknown) => {
    const { sid } = (await logIn(password, host, 'new')).data;
    return runCommand(sid, module === 'networkId' ? 'devSta.set' : 'acConfig.set', module, data, host, 'new');
  };
  const { factoryPassword } = sim.world;
  expect((await run(factoryPassword, 'kestro_password', { password: 'Fresh-2026' })).data.result).toBe('success');
  expect((await run('Fresh-2026', 'networkId', { networkId: 'fresh1', networkName: 'Fresh' })).code).toBe(0);

  const { key, list } = await signIn();
  const pushNetwork = () =>
    send('POST', `/cloud/cx/networks/push?accessKey=${key}`, { lnid: 'fresh1', name: 'Maple Street Office' });
  // The network is pushed twice with the same `lnid`. The first answer gives its name with `_1`
  // added; the second must have the same `groupId`, so repeating the push makes no second network.
  const firstAnswer = await pushNetwork();
  expect(firstAnswer.resetNetworkName).toBe('Maple Street Office_1');
  expect((await pushNetwork()).groupId).toBe(firstAnswer.groupId);
  const network = (await list()).find(({ lnid }) => lnid === 'fresh1');
  expect(network?.devTypeDetail.map(({ type, onlineCount }: Doc) => [type, onlineCount])).toEqual([
    ['VUX', 1],
    ['LOQ', 1],
    ['KIV', 2],
  ]);
});

test('a scene puts the address pool of a VLAN on the switch or the gateway, as it was sent', async () => {
  const { ask, list } = await signIn();
  const hotel = (await list()).find(({ name }) => name === 'Harbor View Hotel') as Doc;
  const inHotel = sim.world.devices.filter(({ networkId }) => networkId === hotel.lnid);
  const sn = inHotel.find(({ productType }) => productType === 'VUX')?.serialNumber;
  const common = { dhcpPoolEnable: true, vuxLanMac: '00:11:22:33:44:55' };
  const makePoolFields = (name: string, vlan: number) => ({
    [`${name}SviIpAddr`]: `10.0.${vlan}.1`,
    [`${name}SviMask`]: '255.255.255.0',
    [`${name}DhcpIpStart`]: `10.0.${vlan}.2`,
    [`${name}DhcpIpEnd`]: `10.0.${vlan}.99`,
    [`${name}Dns`]: '9.9.9.9',
    [`${name}DhcpPoolSn`]: '',
  });
  const pools = [
    { ...common, vlanId: 51, desc: 'Cellar', ...makePoolFields('sw', 51) },
    { ...common, vlanId: 52, desc: 'Roof', ...makePoolFields('gw', 52) },
  ];
  const push = `/service/api/sceneconfv2/${hotel.groupId}/sceneconf/quick?scene_type=HOTEL&ops_id=&`;
  expect((await ask('POST', push, [{ sn, vlanDhcpConfReqs: pools }])).code).toBe(0);
  await sim.world.clock.wait(10000);

  const { data } = await ask('GET', `/service/api/smartscene/network/vlandhcpconf?group_id=${hotel.groupId}&`);
  const newPools = data.filter(({ vlanId }: Doc) => vlanId === 51 || vlanId === 52);
  const aSwitch = inHotel.find(({ productType }) => productType === 'FEP')?.serialNumber;
  // The fields must come back as they were sent, except that the serial number now names the
  // device that holds the pool: the switch for VLAN 51, the gateway for VLAN 52.
  expect(newPools).toMatchObject([
    { ...pools[0], swDhcpPoolSn: aSwitch },
    { ...pools[1], gwDhcpPoolSn: sn },
  ]);
});

test('the cloud has ids of its own for Wi-Fis, and writes MAC addresses in its own way', async () => {
  const { key, ask, list } = await signIn();
  const hotel = (await list()).find(({ name }) => name === 'Harbor View Hotel') as Doc;
  const wifi = `/cloud/cx/networks/${hotel.groupId}/wifi`;
  const readFirstWifi = async () => (await send('GET', `${wifi}?accessKey=${key}`)).list[0];
  const { ssid_id, wlanId } = await readFirstWifi();
  const change = { ssidName: 'Harbor-New', password: 'welcome 2027', encryptionMode: 'wpa2-psk' };
  // A Wi-Fi has two ids in the cloud's list, and a change is accepted only with `ssid_id`. With
  // `wlanId` it is refused with 4004.
  expect((await send('POST', `${wifi}/${wlanId}?accessKey=${key}`, change)).code).toBe(4004);
  expect((await send('POST', `${wifi}/${ssid_id}?accessKey=${key}`, change)).code).toBe(0);
  expect((await readFirstWifi()).ssidName).toBe('Harbor-New');

  const filter = `/service/api/ovra/conf/group/${hotel.groupId}/mac_filter?`;
  await ask('PUT', filter, { type: 'deny', macList: [{ mac: 'AA:BB:CC:00:11:22', name: 'Till' }] });
  // The address was sent in capitals and comes back in small letters, so a comparison of MAC
  // addresses mustn't depend on case.
  expect((await ask('GET', filter)).info.macList).toMatchObject([{ mac: 'aa:bb:cc:00:11:22', name: 'Till' }]);
});

test('a radio that chooses its power itself says so', async () => {
  const { ask, list } = await signIn();
  const hotel = (await list()).find(({ name }) => name === 'Harbor View Hotel') as Doc;
  const sn = sim.world.devices.find(({ networkId, radios }) => networkId === hotel.lnid && radios.length)?.serialNumber;
  const readPowers = async () =>
    (await ask('GET', `/service/api/conf/dev_confs/channel_power/device/${sn}?`)).radioList.map(
      ({ transmitPower }: Doc) => transmitPower,
    );
  // The request goes to the whole group, and `sn` picks the device in it. Fields that are left out
  // keep their value: after `power2g` alone is set to 50, the other radio still has 75.
  const writeRadio = (radio: Doc) =>
    ask('PUT', `/service/api/conf/dev_confs/channel_power/group/${hotel.groupId}?`, { radioList: [{ sn, ...radio }] });
  await writeRadio({ power2g: 'auto', power5g: '75' });
  expect(await readPowers()).toEqual(['auto', '75']);
  await writeRadio({ power2g: '50' });
  expect(await readPowers()).toEqual(['50', '75']);
});

test('devices that were reset together get the next network together', () => {
  const { world } = sim;
  const lan = world.lans.find(({ id }) => id === 'office');
  // Collected before the reset, while the devices can still be found by their old network.
  const reset = world.devices.filter(({ networkId }) => networkId === 'maplestreet001');
  for (const device of reset) toFactory(world, device);
  // Ends the absence after the reset at once, so that the test needs no wait.
  for (const device of reset) device.awayUntil = 0;
  const main = reset.find(({ serialNumber }) => serialNumber === lan?.mainSn);
  // Only the main device is given the id. The check below expects it on all the devices that were
  // reset.
  if (lan && main) giveNetworkId(world, lan, main, { networkId: 'new' });
  expect(reset.map(({ networkId }) => networkId)).toEqual(reset.map(() => 'new'));
});
