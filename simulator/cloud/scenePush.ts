import { devicesOf, lanOfNetwork, mayWrite, networkOf, onlineStatus } from '../cloudWorld';
import { setWireless } from '../device/config';
import { portsInOrder } from '../device/gatewayPorts';
import { runCommand } from '../device/webApi';
import type { SimulatedCloudRequest } from '../routes';
import { Refusal, route } from '../routes';
import { isSwitch, setVlans, switching } from '../site/switches';
import type { Device, Doc, Network, SsidEntry, World } from '../world';
import { forgetPool, forgetPorts, interfaceOf, keepPool } from './sceneVlans';

// Sets up a network as a scene: each device has a row, whose steps are run and logged. A device refuses the step ("Wi-Fi",
// "VLAN" …) that its document `sceneFault` names.

const DEFAULT_VLANS = [1, 233];
const isOwnVlan = ({ vlanId, vlanid }: Doc) => !DEFAULT_VLANS.includes(Number(vlanId ?? vlanid));

const change = (world: World, device: Device, module: string, edit: (document: Doc) => Doc) => {
  const before = runCommand(world, device, 'devConfig.get', { module }).data ?? {};
  const { code, error } = runCommand(world, device, 'devConfig.set', { module, data: edit(before) });
  if (code) throw new Refusal(code, error);
};

const setSsids = (world: World, network: Network, rows: Doc[]) => {
  const lan = lanOfNetwork(world, network.lnid);
  if (!lan || !rows.length) return;
  const before: SsidEntry[] = lan.documents.wireless?.ssidList ?? [];
  const ssidList = rows.map(
    ({ ssidName, password = '', vlanId, wlanId, isGuest, tmngt }): SsidEntry => ({
      ...(before.find((ssid) => `${ssid.wlanId}` === `${wlanId}`) ?? {
        mode: 'ap',
        relatedRadio: '1,2',
        enable: 'true',
      }),
      ssidName,
      password,
      encryptionMode: password ? 'wpa_wpa2-psk' : 'open',
      vlanId: `${vlanId ?? 1}`,
      wlanId: `${wlanId}`,
      guest: `${!!isGuest}`,
      ...(tmngt && { tmngt }),
    }),
  );
  setWireless(world, lan, { ...lan.documents.wireless, ssidList });
};

const setVlanPools = (world: World, network: Network, gateway: Device, rows: Doc[]) => {
  const pools = rows.filter(isOwnVlan);
  change(world, gateway, 'network', (document) => {
    for (const { vlanid } of document.lan.filter(isOwnVlan)) forgetPool(network, vlanid);
    return { ...document, lan: [...document.lan.filter((row: Doc) => !isOwnVlan(row)), ...pools.map(interfaceOf)] };
  });
  for (const pool of pools) keepPool(world, network, pool);
};

/** Sets the VLANs of the LAN ports, as in `rows`. The WAN ports are in none. */
const setGatewayPorts = (world: World, gateway: Device, rows: Doc[]) => {
  const wans = portsInOrder(gateway).filter(({ name }) => name !== 'LAN');
  const list = rows.map(({ vlan, port }) => ({ vlanid: `${vlan}`, port: [...port, ...wans.map(() => '0')] }));
  const { code, error } = runCommand(world, gateway, 'devSta.set', { module: 'vlan_port', data: { list } });
  if (code) throw new Refusal(code, error);
};

const setBandwidth = (world: World, gateway: Device, { enable, upwidth, downwidth }: Doc) =>
  change(world, gateway, 'flowctrl', (document) => ({
    ...document,
    tcSwitch: enable ? 'on' : 'off',
    list: document.list.map((line: Doc, i: number) =>
      i ? line : { ...line, uploadBand: `${upwidth / 1000}`, downloadBand: `${downwidth / 1000}` },
    ),
  }));

const setSwitchPorts = (device: Device, rows: Doc[], vlans: number[]) => {
  const state = switching(device);
  state.vlanMode = 'MANAGE';
  state.vlans = [...new Set([...state.vlans, ...vlans])].sort((a, b) => a - b);
  for (const { port, vlan, vlanList, description } of rows) {
    const all = vlanList === 'ALL' ? state.vlans : [Number(vlanList)];
    setVlans(device, [port], vlan, all);
    state.notes[port] = { ...state.notes[port], description };
  }
  forgetPorts(device);
};

type Step = { name: string; note: string; work: () => void };

/** Returns the steps for a device's row, in their order. */
const stepsOf = (world: World, network: Network, device: Device, row: Doc, vlans: Doc[]): Step[] => {
  const steps: Step[] = [];
  const step = (name: string, note: string, work: () => void) => steps.push({ name, note, work });
  const ssids = row.ssidReqs ?? row.nimboApSsidReqs;
  if (ssids?.length)
    step('Wi-Fi', ssids.map((entry: SsidEntry) => entry.ssidName).join(', '), () => setSsids(world, network, ssids));
  if (isSwitch(device)) {
    const { swPortConfReqs: ports, swEnableLgpReq: guard, swEnalbeDhcpSnoopingReq: snooping } = row;
    const ids = vlans.map(({ vlanId }) => Number(vlanId));
    if (ports?.length) step('VLAN', `${ports.length} ports`, () => setSwitchPorts(device, ports, ids));
    if (guard !== undefined)
      step('Loop prevention', guard ? 'on' : 'off', () => Object.assign(switching(device).guard, { enable: guard }));
    if (snooping !== undefined) {
      step('DHCP snooping', snooping ? 'on' : 'off', () =>
        Object.assign(switching(device).snooping, { enable: snooping }),
      );
    }
    return steps;
  }
  const {
    vlanDhcpConfReqs: pools,
    vuVlanPorts,
    gwAuthFlowPolicyReq,
    gwFlowIpPolicyReq,
    vlanAclConf,
    kivSingleLanVlan,
  } = row;
  if (pools && !row.isMaster) step('VLAN', `${pools.length} VLANs`, () => setVlanPools(world, network, device, pools));
  if (vuVlanPorts?.length)
    step('Ports', `${vuVlanPorts.length} VLANs`, () => setGatewayPorts(world, device, vuVlanPorts));
  if (gwAuthFlowPolicyReq?.[0]) step('Bandwidth', '', () => setBandwidth(world, device, gwAuthFlowPolicyReq[0]));
  step('Rules', '', () =>
    Object.assign(network.documents, {
      vlanAcl: vlanAclConf ?? network.documents.vlanAcl,
      flowPolicies: gwFlowIpPolicyReq ?? [],
      apLanVlans: kivSingleLanVlan ?? [],
    }),
  );
  return steps;
};

const STEP_MS = 3000;

type Entry = {
  id: number;
  devSn: string;
  status: string;
  createTime: number;
  execTypeName: string;
  confOverview: string;
};

const logOf = (network: Network): Entry[] => {
  network.documents.sceneLog ??= [];
  return network.documents.sceneLog;
};

/** Returns the steps that a device has refused, to be repeated. */
const refusedBy = (device: Device): Step[] => {
  device.documents.sceneRefused ??= [];
  return device.documents.sceneRefused;
};

const execute = (world: World, network: Network, device: Device, steps: Step[]) => {
  const entries = steps.map(({ name, note }) => {
    const entry: Entry = {
      id: world.nextId(),
      devSn: device.serialNumber,
      status: 'QUEUE',
      createTime: world.clock.now(),
      execTypeName: name,
      confOverview: `${device.productClass};${note || name}`,
    };
    logOf(network).unshift(entry);
    return entry;
  });
  for (const [i, step] of steps.entries()) {
    const entry = entries[i] as Entry;
    const finish = () => {
      try {
        if (device.documents.sceneFault === step.name) throw new Refusal(7000, 'The device refused it');
        step.work();
        entry.status = 'SUCCESS';
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        entry.status = 'FAIL';
        refusedBy(device).push(step);
      }
    };
    // An offline device is tried again until it is back.
    const attempt = () => {
      const isThere = onlineStatus(world, device) === 'ON';
      entry.status = isThere ? 'RUNNING' : 'OFFLINE';
      world.clock.after(isThere ? STEP_MS - 500 : STEP_MS, isThere ? finish : attempt);
    };
    world.clock.after(i * STEP_MS + 500, attempt);
  }
};

const begin = (request: SimulatedCloudRequest) => {
  const { world, query, body } = request;
  const network = mayWrite(request, networkOf(request, request.params.groupId));
  const rows: Doc[] = Array.isArray(body) ? body : [];
  if (!rows.length) throw new Refusal(3, 'There is nothing to configure');
  const own = new Map(devicesOf(world, network).map((device) => [device.serialNumber, device]));
  const stranger = rows.find(({ sn }) => !own.has(sn));
  if (stranger) throw new Refusal(4004, `The device ${stranger.sn} does not belong to the network`);
  const vlans = rows.flatMap(({ vlanDhcpConfReqs }) => vlanDhcpConfReqs ?? []);
  const steps = rows.map((row) => {
    const device = own.get(row.sn) as Device;
    return { device, steps: stepsOf(world, network, device, row, vlans) };
  });
  for (const step of steps) {
    if (onlineStatus(world, step.device) !== 'NEVER_ONLINE') execute(world, network, step.device, step.steps);
  }
  network.sceneType = `${query.scene_type}`;
  network.documents.sceneRuns = (network.documents.sceneRuns ?? 0) + 1;
  const longest = Math.max(...steps.map((step) => step.steps.length));
  return { confPredictSecond: Math.ceil((longest * STEP_MS) / 1000) + 20 };
};

route('POST', '/service/api/sceneconfv2/:groupId/sceneconf/quick', begin);
route('POST', '/service/api/sceneconfv2/:groupId/sceneconf/withoutgw/quick', begin);

/** `lastid` is the page, from 0. */
route('GET', '/service/api/conf/log/exec_device_log/:groupId', (request) => {
  const { lastid = 0, limit = 100, dev_sn } = request.query;
  const log = logOf(networkOf(request, request.params.groupId)).filter(({ devSn }) => !dev_sn || devSn === dev_sn);
  const from = Number(lastid) * Number(limit);
  return { execDevLogs: log.slice(from, from + Number(limit)), count: log.length };
});

route('POST', '/service/api/conf/device/:sn/trigger', (request) => {
  const { world, params } = request;
  const device = world.devices.find(({ serialNumber }) => serialNumber === params.sn);
  const network = world.networks.find(({ lnid }) => lnid === device?.networkId);
  if (!device || !network) throw new Refusal(4004, 'The device does not exist');
  mayWrite(request, networkOf(request, network.groupId));
  execute(world, network, device, refusedBy(device).splice(0));
  return {};
});
