import * as navigation from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { withBusyDevice } from '#/model/scene/config/busyDevice.fixture';
import { withOwnRange } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { readSwitchPanels } from '#/model/scene/readSwitchPanels';
import { transSceneIpConfig } from '#/model/scene/smart/vlanRecords';
import { inGroup } from '#/model/settings/inGroup';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configSmartSceneVlanInfo } from '#/services/cloud/smartSceneNetworks';
import { useSimulator } from '#/testing/simulator';
import { isSwitch, switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device, Port } from '../../../../simulator/world';
import { editBusiness, newBusiness } from './openBusiness';
import { countExcluded, excludeAddresses, moveTo } from './poolSums';
import { type Plan, readPlan, whyFull } from './readPlan';
import type { BusinessParams } from './routes';
import { type Draft, faultOf, removeWifi, saveWifi as save } from './saveWifi';
import { visitorWifi } from './visitorWifi';

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim);
const OFFICE = 'maplestreet001';
const saveWifi = (...args: Parameters<typeof save>) => withShortTimeouts(() => save(...args));

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});
beforeEach(() => line.mend());
afterAll(() => queryClient.clear());

const prepared = async (): Promise<NetworkRecord> => {
  const network = networkOf(sim, OFFICE);
  await perpareCommonData(network, true, false);
  return network;
};
const ssids = () =>
  (sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless.ssidList ?? []) as Record<string, string>[];
const names = () => ssids().map(({ ssidName }) => ssidName);

describe('a pool in its subnet', () => {
  const range = { ipaddr: '192.168.10.2', ipNum: '250', netMask: '255.255.255.0', vuMac: '' };

  test('moves with its first address, and shrinks where the subnet ends', () => {
    expect(countExcluded(range)).toBe(4);
    expect(moveTo(range, '192.168.10.5')).toMatchObject({ ipaddr: '192.168.10.5', ipNum: '250' });
    expect(moveTo(range, '192.168.10.101')).toMatchObject({ ipNum: '154' });
    expect(moveTo(range, '192.168.10.')).toMatchObject({ ipaddr: '192.168.10.', ipNum: '250' });
  });

  test.each([
    [100, '192.168.10.2', '154'],
    [1, '192.168.10.2', '253'],
    [0, '192.168.10.1', '254'],
  ])('leaves out %i addresses', (count, ipaddr, ipNum) => {
    expect(excludeAddresses(range, count)).toMatchObject({ ipaddr, ipNum });
  });

  test('goes to the end of the subnet when less is left out than lies before it', () => {
    const late = moveTo(range, '192.168.10.101');
    expect(excludeAddresses(late, 50)).toMatchObject({ ipaddr: '192.168.10.51', ipNum: '204' });
  });
});

describe("a network's plan", () => {
  const answer = (business: object) => (request: SentRequest) =>
    /smartscene\/network\/\d+\/scene/.test(request.route)
      ? {
          code: 0,
          sceneType: 'SMB',
          businessList: [{ businessId: 'base_network', businessName: 'Network', ...business }],
        }
      : undefined;

  test('shows the businesses despite an unknown device, but not with other obstacles', async () => {
    const network = await prepared();
    const reason = (code: number) => ({ isSupport: false, params: { unSupportCode: { code, msg: 'no' } } });
    line.fault = answer(reason(37010));
    expect(await readPlan(network)).toMatchObject({ obstacle: { code: 37010 }, canAdd: false });
    expect((await readPlan(network)).wirelessList).toHaveLength(2);
    line.fault = answer(reason(36002));
    expect(await readPlan(network)).toMatchObject({ obstacle: { code: 36002, msg: 'no' }, wirelessList: [] });
  });

  test.each(['vlandhcpconf', 'getdhcpabilitydevs', 'network/ssid'])('is unknown without %s', async (route) => {
    const network = await prepared();
    line.fault = (request) => (request.route.includes(route) ? { code: 9, msg: 'busy' } : undefined);
    await expect(readPlan(network)).rejects.toThrow('busy');
  });

  test('has a free VLAN and addresses for each new business', async () => {
    const network = await prepared();
    const plan: Plan = { ...(await readPlan(network)), wanVlanList: [{ vlanId: 20 }] };
    plan.vlans = [...plan.vlans, { vlanId: 90, desc: '', gwSviIpAddr: '192.168.21.1', gwSviMask: '255.255.255.0' }];
    expect(newBusiness(network, plan, 'wireless')).toMatchObject({ vlan: '22', ipRange: { ipaddr: '192.168.22.1' } });
  });

  test('has free addresses for a Wi-Fi that leaves the default VLAN', async () => {
    const network = await prepared();
    const plan = await readPlan(network);
    const go = jest.spyOn(navigation, 'navigate').mockReturnValue();
    await editBusiness({ network, fromNimbo: true, plan, renew: () => {} }, plan.wirelessList[0] as SceneBusinessItem);
    const [[, params]] = go.mock.calls as unknown as [[string, BusinessParams]];
    const { initState, allItemList } = params;
    expect(initState.vlan).toBe('1');
    expect(faultOf({ ...initState, vlan: '50' }, plan.vlans, allItemList, {})).toBeUndefined();
    go.mockRestore();
  });
});

describe('a Wi-Fi', () => {
  const rules = { canSetVlan1: true };
  const begin = async (ssidName = 'Tills') => {
    const network = await prepared();
    const plan = await readPlan(network);
    const item = newBusiness(network, plan, 'wireless');
    const wifi = { ...item, workName: ssidName, wireCfg: { ssidName, ssidPassword: 'Tills-2026' } };
    return { network, plan, wifi };
  };
  const current = async (network: NetworkRecord, ssidName: string) =>
    (await readPlan(network)).wirelessList.find(({ wireCfg }) => wireCfg.ssidName === ssidName) as SceneBusinessItem;

  test('has the password that the user is just saving when its form opens again', async () => {
    const network = await prepared();
    const plan = await readPlan(network);
    const wifi = plan.wirelessList[0] as SceneBusinessItem;
    const go = jest.spyOn(navigation, 'navigate').mockReturnValue();
    const newWifi = { ...wifi, wireCfg: { ...wifi.wireCfg, ssidPassword: 'First-1111' } };
    const saving = saveWifi({ network, isEdit: true, initState: wifi }, newWifi, rules, {});
    await editBusiness({ network, fromNimbo: true, plan, renew: () => {} }, wifi);
    const [[, params]] = go.mock.calls as unknown as [[string, BusinessParams]];
    expect(params.initState.wireCfg.ssidPassword).toBe('First-1111');
    await saving;
    go.mockRestore();
  });

  test('is refused if there are eight already', async () => {
    const { network, plan, wifi } = await begin('Ninth');
    const oldSsids = [...ssids()];
    for (let wlanId = 10; ssids().length < 8; wlanId++)
      ssids().push({ ...oldSsids[0], wlanId: `${wlanId}`, ssidName: `Wi-Fi ${wlanId}` });
    const full = I18n.t('wifi.maxNumber', { number: 8 });
    expect(whyFull(network, plan, 'wireless')).toBeUndefined();
    expect(whyFull(network, await readPlan(network), 'wireless')).toBe(full);
    await expect(saveWifi({ network, isEdit: false, initState: wifi }, wifi, rules, {})).rejects.toThrow(full);
    ssids().splice(0, Infinity, ...oldSsids);
  });

  test('is finished by a second try after a failure', async () => {
    const { network, wifi } = await begin();
    const limitedWifi = { ...wifi, flowCfg: { ...wifi.flowCfg, isLimit: true } };
    const form = { network, isEdit: false, initState: wifi };
    const draft: Draft = {};
    line.fault = ({ method, route }) =>
      method !== 'GET' && route.includes('flowctrl') ? { code: 9, msg: 'busy' } : undefined;
    await expect(saveWifi(form, limitedWifi, rules, draft)).rejects.toThrow(/is saved, but.*busy/);
    expect(names()).toContain('Tills');
    line.mend();
    await saveWifi(form, limitedWifi, rules, draft);
    expect(names().filter((name) => name === 'Tills')).toHaveLength(1);
    expect((await current(network, 'Tills')).flowCfg.isLimit).toBe(true);
  });

  test('waits for the devices at each press, and counts their commands from then on', async () => {
    const { network, wifi } = await begin('Cellar');
    const limitedWifi = { ...wifi, flowCfg: { ...wifi.flowCfg, isLimit: true } };
    const form = { network, isEdit: false, initState: wifi };
    const draft: Draft = {};
    line.fault = ({ method, route }) => (method !== 'GET' && route.includes('flowctrl') ? { code: 9 } : undefined);
    await expect(saveWifi(form, limitedWifi, rules, draft)).rejects.toThrow();
    line.mend();
    const requests = withBusyDevice(line);
    const pressedAt = Date.now();
    const startedAt = await save(form, limitedWifi, rules, draft);
    expect(requests.slice(0, 3)).toEqual(['look', 'look', 'write']);
    expect(startedAt * 1000).toBeGreaterThan(pressedAt);
    await removeWifi({ network, initState: await current(network, 'Cellar') });
  });

  test('is passed on by the switches, and the user reads if it is not', async () => {
    const { network, wifi } = await begin('Garden');
    const between = sim.world.devices.find((device) => device.networkId === OFFICE && isSwitch(device)) as Device;
    const form = { network, isEdit: false, initState: wifi };
    const draft: Draft = {};
    line.fault = ({ route }) => (route.includes('swvlanport') ? { code: 9 } : undefined);
    // With plug and play, a switch passes on all VLANs, and needn't be read.
    await saveWifi(form, wifi, rules, draft);
    switchSettingsOf(between).vlanMode = 'MANAGE';
    for (const fault of [{ code: 9 }, 'cut'] as const) {
      line.fault = ({ method, route }) => (method !== 'GET' && route.includes('swvlanport') ? fault : undefined);
      await expect(saveWifi(form, wifi, rules, draft)).rejects.toThrow('“Garden” is saved, but the switches');
    }
    line.mend();
    await saveWifi(form, wifi, rules, draft);
    const uplink = between.ports.find(({ linkedTo }) => linkedTo === between.parentSn);
    expect(uplink?.tagged).toContain(Number(wifi.vlan));
    // What comes after the switches is done by the next save.
    const { network: again, wifi: limitedWifi } = await begin('Pier');
    limitedWifi.flowCfg = { ...limitedWifi.flowCfg, isLimit: true };
    const pier: Draft = {};
    const save = () => saveWifi({ network: again, isEdit: false, initState: limitedWifi }, limitedWifi, rules, pier);
    line.fault = ({ method, route }) => (method !== 'GET' && /swvlanport/.test(route) ? { code: 9 } : undefined);
    await expect(save()).rejects.toThrow('the switches');
    line.mend();
    await save();
    const { documents } = sim.world.networks.find(({ lnid }) => lnid === OFFICE) ?? {};
    expect(documents?.flowPolicies).toContainEqual(expect.objectContaining({ comment: 'Pier' }));
    expect(uplink?.tagged).toContain(Number(limitedWifi.vlan));
    switchSettingsOf(between).vlanMode = 'FOOL';
  });

  test('takes its addresses to another VLAN even if a switch refuses, and the user reads if it has none', async () => {
    const { network, wifi } = await begin('Quay');
    await saveWifi({ network, isEdit: false, initState: wifi }, wifi, rules, {});
    const initState = await current(network, 'Quay');
    const between = sim.world.devices.find((device) => device.networkId === OFFICE && isSwitch(device)) as Device;
    switchSettingsOf(between).vlanMode = 'MANAGE';
    const draft: Draft = {};
    const move = () => saveWifi({ network, isEdit: true, initState }, { ...initState, vlan: '61' }, rules, draft);
    line.fault = ({ method, route }) =>
      method === 'DELETE' && route.includes('vlandhcpconf') ? { code: 9 } : undefined;
    await expect(move()).rejects.toThrow('get no addresses yet');
    line.fault = ({ method, route }) => (method !== 'GET' && route.includes('swvlanport') ? { code: 9 } : undefined);
    await expect(move()).rejects.toThrow('the switches');
    expect(await current(network, 'Quay')).toMatchObject({ vlan: '61', ipRange: { ipaddr: wifi.ipRange.ipaddr } });
    line.mend();
    await move();
    await removeWifi({ network, initState: await current(network, 'Quay') });
    switchSettingsOf(between).vlanMode = 'FOOL';
  });

  test.each([
    ['leaves what was changed at the switch itself, which the cloud notices late', /never/, 30],
    ['is passed on even if the cloud can’t collect the ports', /ports.trigger/, 1],
  ])('behind a switch %s', async (_, refusedRoute, nativeVlan) => {
    const { network, wifi } = await begin('Attic');
    const between = sim.world.devices.find((device) => device.networkId === OFFICE && isSwitch(device)) as Device;
    switchSettingsOf(between).vlanMode = 'MANAGE';
    const link = between.ports.find(({ linkedTo }) => linkedTo && linkedTo !== between.parentSn) as Port;
    link.vlan = 1;
    between.documents.cloudPorts = undefined;
    await readSwitchPanels(network);
    link.vlan = 30;

    const draft: Draft = {};
    const form = { network, isEdit: false, initState: wifi };
    line.mend();
    line.fault = ({ method, route }) =>
      refusedRoute.test(route) || (method !== 'GET' && route.includes('swvlanport')) ? { code: 9 } : undefined;
    await expect(saveWifi(form, wifi, rules, draft)).rejects.toThrow('the switches');
    const collections = line.requests.filter(({ method, route }) => method === 'POST' && route.includes('/trigger'));
    expect(collections.map(({ route }) => route)).toEqual([expect.stringContaining('/ports/trigger')]);

    line.fault = ({ route }) => (refusedRoute.test(route) ? { code: 9 } : undefined);
    await saveWifi(form, wifi, rules, draft);
    expect(link).toMatchObject({ vlan: nativeVlan, tagged: expect.arrayContaining([Number(wifi.vlan)]) });
    await removeWifi({ network, initState: await current(network, 'Attic') });
    switchSettingsOf(between).vlanMode = 'FOOL';
  });

  test('keeps a colleague’s changes, and is not added again if he has deleted it', async () => {
    const { network, plan } = await begin();
    const main = plan.wirelessList[0] as SceneBusinessItem;
    const currentSsid = () => ssids().find(({ wlanId }) => Number(wlanId) === 1) ?? {};
    currentSsid().password = 'Colleague-26';
    const wireCfg = { ...main.wireCfg, ssidName: 'Maple' };
    await saveWifi({ network, isEdit: true, initState: main }, { ...main, workName: 'Maple', wireCfg }, rules, {});
    expect(currentSsid()).toMatchObject({ ssidName: 'Maple', password: 'Colleague-26' });

    const guests = plan.wirelessList[1] as SceneBusinessItem;
    const form = { network, isEdit: true, initState: guests };
    await removeWifi(form);
    expect(names()).not.toContain(guests.wireCfg.ssidName);
    await expect(saveWifi(form, guests, rules, {})).rejects.toThrow();
    expect(names()).not.toContain(guests.wireCfg.ssidName);
  });

  test("counts as deleted if its number belongs to a colleague's new one, which stays as it is", async () => {
    const { network, wifi } = await begin('Staff');
    const draft: Draft = {};
    await saveWifi({ network, isEdit: false, initState: wifi }, wifi, rules, draft);
    const initState = await current(network, 'Staff');
    const ownSsid = ssids().find(({ ssidName }) => ssidName === 'Staff') ?? {};
    Object.assign(ownSsid, { ssidName: 'Cashiers' });
    const before = structuredClone(ssids());
    const form = { network, isEdit: true, initState };
    const item = { ...initState, wireCfg: { ...initState.wireCfg, ssidPassword: 'Mine-2026' } };
    await expect(saveWifi(form, item, rules, {})).rejects.toThrow('Staff');
    await expect(removeWifi(form)).rejects.toThrow('Cashiers');
    expect(ssids()).toEqual(before);
    expect((await readPlan(network)).vlans.map(({ vlanId }) => `${vlanId}`)).toContain(initState.vlan);

    // The colleague has deleted it, and uses its VLAN for a new one.
    Object.assign(ownSsid, { wlanId: '7' });
    await removeWifi(form);
    expect(names()).toContain('Cashiers');
    expect((await readPlan(network)).vlans.map(({ vlanId }) => `${vlanId}`)).toContain(initState.vlan);
    Object.assign(ownSsid, { ssidName: 'Staff' });
    await removeWifi({ network, initState: await current(network, 'Staff') });
  });

  test('joins a VLAN only with businesses that the user has seen there', async () => {
    const { network, wifi } = await begin('Ours');
    const colleaguesWifi = { ...wifi, workName: 'Theirs', wireCfg: { ...wifi.wireCfg, ssidName: 'Theirs' } };
    const form = { network, isEdit: false, initState: wifi, allItemList: [] as SceneBusinessItem[] };
    await saveWifi(form, colleaguesWifi, rules, {});
    const takenMessage = I18n.t('NetSceneSmart.vlanTaken', { vlan: wifi.vlan, name: 'Theirs' });
    await expect(saveWifi(form, wifi, rules, {})).rejects.toThrow(takenMessage);
    const typed = { ...form, initState: { ...wifi, vlan: '99' } };
    await expect(saveWifi(typed, wifi, rules, {})).rejects.toThrow(takenMessage);
    await saveWifi({ ...form, allItemList: [colleaguesWifi] }, wifi, rules, {});
    expect((await current(network, 'Ours')).vlan).toBe(wifi.vlan);
    for (const name of ['Ours', 'Theirs']) await removeWifi({ network, initState: await current(network, name) });
  });

  test('keeps a colleague’s new addresses, even if the user only chooses another device to give them out', async () => {
    const { network, wifi } = await begin('Harbour');
    await saveWifi({ network, isEdit: false, initState: wifi }, wifi, rules, {});
    const initState = await current(network, 'Harbour');
    const form = { network, isEdit: true, initState };
    await saveWifi(form, { ...initState, ipRange: moveTo(initState.ipRange, '192.168.97.1') }, rules, {});
    const changedMessage = I18n.t('NetSceneSmart.changedMeanwhile', { name: 'Harbour' });
    await expect(saveWifi(form, { ...initState, dhcpPosition: 'SW' }, rules, {})).rejects.toThrow(changedMessage);
    await removeWifi({ network, initState: await current(network, 'Harbour') });
  });

  test('can be saved in the default VLAN after the user has looked at the addresses of another one', async () => {
    const { network, plan, wifi } = await begin();
    const initState = withOwnRange(plan.wirelessList[0] as SceneBusinessItem, plan);
    const wireCfg = { ...initState.wireCfg, ssidPassword: 'Default-2026' };
    const item = { ...initState, wireCfg, ipRange: moveTo(wifi.ipRange, '192.168.98.1') };
    await saveWifi({ network, isEdit: true, initState }, item, rules, {});
    expect(ssids()[0]?.password).toBe('Default-2026');
  });

  test('keeps a colleague’s new password, and the user’s is refused', async () => {
    const { network, plan } = await begin();
    const main = plan.wirelessList[0] as SceneBusinessItem;
    const ownSsid = ssids().find(({ wlanId }) => Number(wlanId) === 1) ?? {};
    ownSsid.password = 'Colleague-27';
    const wireCfg = { ...main.wireCfg, ssidPassword: 'Mine-2026' };
    const saving = saveWifi({ network, isEdit: true, initState: main }, { ...main, wireCfg }, rules, {});
    await expect(saving).rejects.toThrow(I18n.t('NetSceneSmart.changedMeanwhile', { name: main.wireCfg.ssidName }));
    expect(ownSsid.password).toBe('Colleague-27');
  });

  test('is still found if only its new name was saved', async () => {
    const { network, wifi } = await begin('Lounge');
    await saveWifi({ network, isEdit: false, initState: wifi }, wifi, rules, {});
    const initState = await current(network, 'Lounge');
    const draft: Draft = {};
    const form = { network, isEdit: true, initState };
    const named = (ssidName: string) => ({ ...initState, wireCfg: { ...initState.wireCfg, ssidName } });
    line.fault = ({ route }) => (route.includes('flowctrl') ? { code: 9, msg: 'busy' } : undefined);
    const limitedWifi = { ...named('Bar'), flowCfg: { ...initState.flowCfg, isLimit: true } };
    await expect(saveWifi(form, limitedWifi, rules, draft)).rejects.toThrow('busy');
    line.mend();
    await saveWifi(form, named('Bar 2'), rules, draft);
    expect(names()).toContain('Bar 2');
    await removeWifi(form, draft);
    expect(names()).not.toContain('Bar 2');
  });

  test('is added if posters can’t be read, and the next press removes a deleted one’s poster', async () => {
    const { network, wifi } = await begin('Counter');
    const documents = sim.world.networks.find(({ lnid }) => lnid === OFFICE)?.documents ?? {};
    documents.posters = Array.from({ length: 9 }, (_, index) => ({ wlanId: index + 1, confTemplate: 'simple' }));
    line.fault = ({ route }) => (/qrcode/.test(route) ? { code: 9, msg: 'The service is busy' } : undefined);
    const draft: Draft = {};
    const press = () => saveWifi({ network, isEdit: false, initState: wifi }, wifi, rules, draft);
    await expect(press()).rejects.toThrow(I18n.t('EditNetInfo.posterStays'));
    expect(names()).toContain('Counter');
    line.mend();
    await press();
    const { wlanId } = (await current(network, 'Counter')).wireCfg;
    expect(documents.posters).toHaveLength(8);
    expect(documents.posters).not.toContainEqual(expect.objectContaining({ wlanId }));
    await removeWifi({ network, initState: await current(network, 'Counter') });
  });

  test('for visitors returns with its poster, and can’t reach other networks', async () => {
    const network = await prepared();
    const documents = sim.world.networks.find(({ lnid }) => lnid === OFFICE)?.documents ?? {};
    documents.posters = [{ wlanId: 8, confTemplate: 'cartoon' }];
    const form = await visitorWifi(network);
    if (!form) throw new Error();
    const { initState, isEdit } = form;
    const wireCfg = { ...initState.wireCfg, ssidName: 'Visitors' };
    const owner = { network, isEdit, initState };
    await saveWifi(owner, { ...initState, workName: 'Visitors', wireCfg }, { canSetVlan1: false }, {});
    expect(await visitorWifi(network)).toMatchObject({
      isEdit: true,
      initState: { vlan: '80', canGotoOtherLan: false, wireCfg: { wlanId: 8, ssidName: 'Visitors' } },
    });
    expect(documents.posters).toHaveLength(1);
  });

  test('keeps its exact limit until the user edits it, even if the cloud doesn’t tell it', async () => {
    const { network, wifi } = await begin('Desk');
    const documents = sim.world.networks.find(({ lnid }) => lnid === OFFICE)?.documents ?? {};
    const { vlans, wirelessList } = await readPlan(network);
    const guests = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8) as SceneBusinessItem;
    const policy = {
      isEnable: true,
      ...{
        ipStart: guests.ipRange.ipaddr,
        ipEnd: vlans.find(({ vlanId }) => `${vlanId}` === guests.vlan)?.gwDhcpIpEnd,
      },
      ...{ mode: 'share', comment: guests.wireCfg.ssidName, intf: 'br-allwan' },
      ...{ maxAllDownRate: 2500, maxAllUpRate: 512, minAllDownRate: 1, minAllUpRate: 1 },
    };
    documents.flowPolicies = [policy];
    const initState = await current(network, guests.wireCfg.ssidName);
    const form = { network, isEdit: true, initState };
    const secured = (ssidPassword: string) => ({ ...initState, wireCfg: { ...initState.wireCfg, ssidPassword } });
    const draft: Draft = {};
    await saveWifi(form, secured('Guests-2026'), rules, draft);
    expect(documents.flowPolicies).toEqual([policy]);
    for (const answer of [{ code: 9, msg: 'busy' }, { code: 0 }]) {
      line.fault = ({ route }) => (route.includes('guestssid/config') ? answer : undefined);
      await saveWifi(form, secured(`Guests-${answer.code}`), rules, draft);
      expect(documents.flowPolicies).toEqual([policy]);
    }
    const flowCfg = { ...initState.flowCfg, downRate: '30' };
    await saveWifi(form, { ...secured('Guests-0'), flowCfg }, rules, draft);
    expect(documents.flowPolicies).toMatchObject([{ maxAllDownRate: 30000, maxAllUpRate: 512 }]);

    // Another Wi-Fi in its VLAN is added and deleted.
    const beside = { ...wifi, vlan: initState.vlan, ipRange: initState.ipRange };
    await saveWifi({ network, isEdit: false, initState: wifi, allItemList: [guests] }, beside, rules, {});
    await removeWifi({ network, initState: await current(network, wifi.wireCfg.ssidName) });
    expect(documents.flowPolicies).toHaveLength(1);

    // The limit is switched off while the cloud doesn't tell whether there is one.
    const open = { ...secured('Guests-0'), flowCfg: { ...initState.flowCfg, isLimit: false } };
    line.fault = ({ route }) => (/guestssid|flowctrl.config/.test(route) ? { code: 9, msg: 'busy' } : undefined);
    await expect(saveWifi(form, open, rules, draft)).rejects.toThrow('busy');
    line.fault = ({ route }) => (route.includes('guestssid') ? { code: 9, msg: 'busy' } : undefined);
    await saveWifi(form, open, rules, draft);
    expect(documents.flowPolicies).toEqual([]);
  });

  test.each([
    ['the default LAN has', { ipRange: '192.168.10.50' }],
    ['nobody can have', { ipRange: '192.168.999.1' }],
    ['fit, but in the VLAN of an Internet line', { vlan: '77' }],
  ])('is refused with addresses that %s', async (_, { ipRange, vlan }: { ipRange?: string; vlan?: string }) => {
    const { plan, wifi } = await begin('Tablets');
    const item = { ...wifi, vlan: vlan ?? wifi.vlan, ipRange: { ...wifi.ipRange, ipaddr: ipRange ?? '192.168.77.1' } };
    const allBusinesses = [...plan.wirelessList, ...plan.lineNetList];
    expect(faultOf(item, plan.vlans, allBusinesses, { ...rules, wanVlanList: [{ vlanId: 77 }] })).toBeTruthy();
    expect(faultOf(wifi, plan.vlans, allBusinesses, rules)).toBeUndefined();
  });
});

describe('after a colleague’s change between two presses', () => {
  const rules = { canSetVlan1: true };
  const refuse = (method: string, route: string) => {
    line.fault = (request) =>
      request.method === method && request.route.includes(route) ? { code: 9, msg: 'busy' } : undefined;
  };
  const wifiNamed = async (network: NetworkRecord, ssidName: string) =>
    (await readPlan(network)).wirelessList.find(({ wireCfg }) => wireCfg.ssidName === ssidName) as SceneBusinessItem;
  const at = ({ ipRange }: SceneBusinessItem, vlan: string) => ({
    vlan,
    ipRange: { ...ipRange, ipaddr: `192.168.${vlan}.2` },
  });

  let network: NetworkRecord;
  let kitchen: SceneBusinessItem;
  beforeEach(async () => {
    network = await prepared();
    const item = newBusiness(network, await readPlan(network), 'wireless');
    const wireCfg = { ssidName: 'Kitchen', ssidPassword: 'Kitchen-2026' };
    const wifi = { ...item, ...at(item, '44'), workName: 'Kitchen', wireCfg };
    await saveWifi({ network, isEdit: false, initState: item }, wifi, rules, {});
    kitchen = await wifiNamed(network, 'Kitchen');
  });
  afterEach(async () => {
    line.mend();
    for (const name of ['Kitchen', 'Terrace']) {
      const initState = await wifiNamed(network, name);
      if (initState) await removeWifi({ network, initState });
    }
  });

  /** Adds a colleague's Wi-Fi to a VLAN. It gets the first free number. */
  const joins = (vlanId: string) => {
    const free = [2, 3, 4, 5, 6, 7].map(String).find((id) => !ssids().some(({ wlanId }) => `${wlanId}` === id)) ?? '';
    ssids().push({ ...ssids()[0], ssidName: 'Terrace', wlanId: free, vlanId });
  };

  test('the VLAN that the visitors have left is no longer blocked', async () => {
    const initState = (await visitorWifi(network))?.initState as SceneBusinessItem;
    const documents = sim.world.networks.find(({ lnid }) => lnid === OFFICE)?.documents ?? {};
    documents.vlanAcl = { rejectLanVlanIds: [Number(initState.vlan)] };
    const draft: Draft = {};
    refuse('DELETE', 'vlandhcpconf');
    await expect(removeWifi({ network, initState }, draft)).rejects.toThrow(/is deleted, but.*busy/);
    line.mend();
    joins(initState.vlan);
    await removeWifi({ network, initState }, draft);
    expect(await wifiNamed(network, 'Terrace')).toMatchObject({ vlan: initState.vlan, canGotoOtherLan: true });
  });

  test('a blocked VLAN opens for a Wi-Fi that moves there, unless others are in it', async () => {
    const documents = sim.world.networks.find(({ lnid }) => lnid === OFFICE)?.documents ?? {};
    const form = { network, isEdit: true, initState: kitchen };
    documents.vlanAcl = { rejectLanVlanIds: [46, 47] };
    joins('46');
    await saveWifi(
      { ...form, allItemList: (await readPlan(network)).wirelessList },
      { ...kitchen, vlan: '46' },
      rules,
      {},
    );
    expect(documents.vlanAcl).toMatchObject({ rejectLanVlanIds: [46, 47] });
    const joinedWifi = await wifiNamed(network, kitchen.wireCfg.ssidName);
    await saveWifi(
      { ...form, initState: joinedWifi },
      { ...joinedWifi, ...at(kitchen, '47'), canGotoOtherLan: true },
      rules,
      {},
    );
    expect(documents.vlanAcl).toMatchObject({ rejectLanVlanIds: [46] });
  });

  test('the VLAN’s new addresses stay if the user then renames its Wi-Fi', async () => {
    const form = { network, isEdit: true, initState: kitchen };
    const named = { ...kitchen, wireCfg: { ...kitchen.wireCfg, ssidName: 'Terrace' } };
    const draft: Draft = {};
    refuse('POST', 'vlandhcpconf');
    await expect(saveWifi(form, named, rules, draft)).rejects.toThrow('busy');
    line.mend();
    const ipRange = { ...kitchen.ipRange, ipaddr: '192.168.44.100', ipNum: '60' };
    await saveWifi(form, { ...kitchen, ipRange }, rules, {});
    await saveWifi(form, named, rules, draft);
    expect(await wifiNamed(network, 'Terrace')).toMatchObject({
      workName: 'Terrace',
      ipRange: { ipaddr: '192.168.44.100', ipNum: '60' },
    });
  });

  test('new addresses and a new password stay if the user then restores the old name', async () => {
    const form = { network, isEdit: true, initState: kitchen };
    const wireCfg = { ...kitchen.wireCfg, ssidName: 'Terrace' };
    const renamedWifi = { ...kitchen, workName: 'Terrace', wireCfg };
    const draft: Draft = {};
    refuse('POST', 'flowctrl');
    const limitedWifi = { ...renamedWifi, flowCfg: { ...kitchen.flowCfg, isLimit: true } };
    await expect(saveWifi(form, limitedWifi, rules, draft)).rejects.toThrow('busy');
    line.mend();
    const colleaguesWifi = await wifiNamed(network, 'Terrace');
    const ipRange = { ...colleaguesWifi.ipRange, ipaddr: '192.168.44.100', ipNum: '60' };
    const secured = { ...colleaguesWifi.wireCfg, ssidPassword: 'Colleague-26' };
    await saveWifi(
      { network, isEdit: true, initState: colleaguesWifi },
      { ...colleaguesWifi, ipRange, wireCfg: secured },
      rules,
      {},
    );
    await saveWifi(form, kitchen, rules, draft);
    expect(await wifiNamed(network, 'Kitchen')).toMatchObject({
      workName: 'Kitchen',
      wireCfg: { ssidPassword: 'Colleague-26' },
      ipRange: { ipaddr: '192.168.44.100', ipNum: '60' },
    });
  });
});

describe('a VLAN with cables in it', () => {
  const rules = { canSetVlan1: true };
  const lay = async (network: NetworkRecord, vlanId: number, desc: string) => {
    const divided = sim.world.devices.find((device) => device.lanId === 'office' && isSwitch(device)) as Device;
    const { ports } = divided;
    switchSettingsOf(divided).vlanMode = 'MANAGE';
    const subnet = `192.168.${vlanId}`;
    const pool = { dhcpPoolEnable: true, gwDhcpIpStart: `${subnet}.2`, gwDhcpIpEnd: `${subnet}.99` };
    const vlan = { vlanId, desc, gwSviIpAddr: `${subnet}.1`, gwSviMask: '255.255.255.0', ...(desc && pool) };
    expect((await inGroup(network, (groupId) => configSmartSceneVlanInfo(groupId, vlan))).code).toBe(0);
    if (ports.some((port) => port.vlan === vlanId)) return;
    Object.assign(ports.find((port) => port.vlan === 1 && !port.linkedTo?.startsWith('QK')) ?? {}, { vlan: vlanId });
  };
  const recordIn = async (network: NetworkRecord, vlan: number) =>
    (await readPlan(network)).vlans.find(({ vlanId }) => vlanId === vlan);
  const wifiIn = async (network: NetworkRecord) =>
    (await readPlan(network)).wirelessList.find(({ wireCfg }) => wireCfg.ssidName === 'Doorbells') as SceneBusinessItem;
  const begin = async (network: NetworkRecord, change: (item: SceneBusinessItem) => Partial<SceneBusinessItem>) => {
    const plan = await readPlan(network);
    const item = newBusiness(network, plan, 'wireless');
    const wireCfg = { ssidName: 'Doorbells', ssidPassword: 'Doorbells-2026' };
    const wifi = { ...item, workName: 'Doorbells', wireCfg, ...change(item) };
    await saveWifi({ network, isEdit: false, initState: item, allItemList: plan.lineNetList }, wifi, rules, {});
    return wifiIn(network);
  };

  test('but without a pool is in use, and gets no pool from a Wi-Fi that joins it', async () => {
    const network = await prepared();
    const next = async () => newBusiness(network, await readPlan(network), 'wireless').vlan;
    const vlan = await next();
    await lay(network, Number(vlan), '');
    expect(await next()).not.toBe(vlan);
    const current = { gwSviIpAddr: `192.168.${vlan}.1`, gwDhcpIpStart: '', dhcpPoolEnable: false };
    const initState = await begin(network, ({ ipRange }) => ({ vlan, ipRange: { ...ipRange, ipaddr: '' } }));
    expect(await recordIn(network, Number(vlan))).toMatchObject({ ...current, networkType: 'ALL' });
    await removeWifi({ network, initState });
    expect(await recordIn(network, Number(vlan))).toMatchObject({ ...current, networkType: 'WIRED' });
  });

  test('keeps its name, and stays if its Wi-Fi leaves, even if another VLAN has the same name', async () => {
    const network = await prepared();
    await lay(network, 41, 'Cameras');
    const { vlans } = await readPlan(network);
    const cameras = { vlan: '41', ipRange: transSceneIpConfig(vlans, { vlan: '41' }) };
    const current = { desc: 'Cameras', gwDhcpIpStart: '192.168.41.2' };
    let initState = await begin(network, () => cameras);
    const { vlan, ipRange } = newBusiness(network, await readPlan(network), 'wireless');
    for (const place of [{ vlan, ipRange }, cameras]) {
      // If two have the same name, the plan shows the last.
      await lay(network, 42, 'Cameras');
      const { lineNetList: allItemList } = await readPlan(network);
      await saveWifi({ network, isEdit: true, initState, allItemList }, { ...initState, ...place }, rules, {});
      expect(await recordIn(network, 41)).toMatchObject(current);
      initState = await wifiIn(network);
    }
    expect(await recordIn(network, Number(vlan))).toBeUndefined();
    await lay(network, 42, 'Cameras');
    await removeWifi({ network, initState });
    expect(await recordIn(network, 41)).toMatchObject(current);
  });
});
