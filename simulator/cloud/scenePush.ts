import { addToLog, type LogEntry, logOf, refusedStepsOf, type Step } from '../changeLog';
import { demandWriting, devicesOf, lanOfNetwork, networkOf, onlineStatusOf } from '../cloudWorld';
import { setWireless } from '../device/config';
import { numberedPortsOf } from '../device/gatewayPorts';
import { runCommand } from '../device/webApi';
import type { SimulatedCloudRequest } from '../routes';
import { Refusal, route } from '../routes';
import { isSwitch, portAt, setVlans, switchSettingsOf } from '../site/switches';
import type { Device, Doc, Network, SsidEntry, World } from '../world';
import { forgetPool, interfaceOf, keepPool, showWrittenPorts } from './sceneVlans';

// Sets up a network as a scene: each device has a row, whose steps are run and logged. A device refuses the step
// ("Wi-Fi", "VLAN" …) that its document `sceneFault` names.

const DEFAULT_VLANS = [1, 233];
const isOwnVlan = ({ vlanId, vlanid }: Doc) => !DEFAULT_VLANS.includes(Number(vlanId ?? vlanid));

/** Changes one document of a device, such as "network". Throws if the device refuses it. */
const changeDocument = (world: World, device: Device, module: string, edit: (document: Doc) => Doc) => {
  const before = runCommand(world, device, 'devConfig.get', { module }).data ?? {};
  const { code, error } = runCommand(world, device, 'devConfig.set', { module, data: edit(before) });
  if (code) throw new Refusal(code, error);
};

/**
 * Replaces the Wi-Fis of a network by those in `rows`. Settings that the rows don't have stay as they were. Without
 * rows, nothing changes.
 */
const setSsids = (world: World, network: Network, rows: Doc[]) => {
  const lan = lanOfNetwork(world, network.lnid);
  if (!lan || !rows.length) return;
  const currentSsids: SsidEntry[] = lan.documents.wireless?.ssidList ?? [];
  const settingsOfNewSsid = { mode: 'ap', relatedRadio: '1,2', enable: 'true' };
  const ssidList = rows.map(
    ({ ssidName, password = '', vlanId, wlanId, isGuest, tmngt }): SsidEntry => ({
      ...(currentSsids.find((ssid) => `${ssid.wlanId}` === `${wlanId}`) ?? settingsOfNewSsid),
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

/** Replaces all VLANs of a gateway but the default ones, with their address pools. */
const setVlanPools = (world: World, network: Network, gateway: Device, rows: Doc[]) => {
  const pools = rows.filter(isOwnVlan);
  changeDocument(world, gateway, 'network', (document) => {
    for (const { vlanid } of document.lan.filter(isOwnVlan)) forgetPool(network, vlanid);
    return {
      ...document,
      lan: [...document.lan.filter((settings: Doc) => !isOwnVlan(settings)), ...pools.map(interfaceOf)],
    };
  });
  for (const pool of pools) keepPool(world, network, pool);
};

/** Sets the VLANs of the LAN ports, as in `rows`. The WAN ports are in none. */
const setGatewayPorts = (world: World, gateway: Device, rows: Doc[]) => {
  const wans = numberedPortsOf(gateway).filter(({ name }) => name !== 'LAN');
  const list = rows.map(({ vlan, port }) => ({ vlanid: `${vlan}`, port: [...port, ...wans.map(() => '0')] }));
  const { code, error } = runCommand(world, gateway, 'devSta.set', { module: 'vlan_port', data: { list } });
  if (code) throw new Refusal(code, error);
};

/** Limits the bandwidth of the gateway's first Internet line, or of none. */
const setBandwidth = (world: World, gateway: Device, { enable, upwidth, downwidth }: Doc) =>
  changeDocument(world, gateway, 'flowctrl', (document) => ({
    ...document,
    tcSwitch: enable ? 'on' : 'off',
    list: document.list.map((line: Doc, i: number) =>
      i ? line : { ...line, uploadBand: `${upwidth / 1000}`, downloadBand: `${downwidth / 1000}` },
    ),
  }));

/** Sets the VLANs of a switch's ports, as in `rows`. `vlans` are those that the switch must know. */
const setSwitchPorts = (device: Device, rows: Doc[], vlans: number[]) => {
  const state = switchSettingsOf(device);
  state.vlanMode = 'MANAGE';
  state.vlans = [...new Set([...state.vlans, ...vlans])].sort((a, b) => a - b);
  for (const { port, vlan, vlanList, description } of rows) {
    const taggedVlans = vlanList === 'ALL' ? state.vlans : [Number(vlanList)];
    setVlans(device, [port], vlan, taggedVlans);
    portAt(device, port).alias = description;
  }
  showWrittenPorts(device, (row) => rows.some(({ port }) => port === row.port));
};

const makeStep = (name: string, note: string, work: () => void): Step => ({ name, note, work });

/**
 * Returns the steps by which a switch takes its new settings: ports, loop prevention, and protection from foreign DHCP
 * servers.
 */
const switchStepsOf = (device: Device, settings: Doc, vlans: number[]): Step[] => {
  const { swPortConfReqs: ports, swEnableLgpReq: guard, swEnalbeDhcpSnoopingReq: snooping } = settings;
  const steps: Step[] = [];
  if (ports?.length) {
    steps.push(makeStep('VLAN', `${ports.length} ports`, () => setSwitchPorts(device, ports, vlans)));
  }
  if (guard !== undefined) {
    const setGuard = () => Object.assign(switchSettingsOf(device).guard, { enable: guard });
    steps.push(makeStep('Loop prevention', guard ? 'on' : 'off', setGuard));
  }
  if (snooping !== undefined) {
    const setSnooping = () => Object.assign(switchSettingsOf(device).snooping, { enable: snooping });
    steps.push(makeStep('DHCP snooping', snooping ? 'on' : 'off', setSnooping));
  }
  return steps;
};

/**
 * Returns the steps by which a gateway takes its new settings: VLANs, ports, bandwidth, and the rules that the cloud
 * keeps. In a network without a gateway, its main device takes them (`isMaster`), but no VLANs.
 */
const gatewayStepsOf = (world: World, network: Network, gateway: Device, settings: Doc): Step[] => {
  const { vlanDhcpConfReqs: pools, vuVlanPorts: ports, gwAuthFlowPolicyReq: limits } = settings;
  const steps: Step[] = [];
  if (pools && !settings.isMaster) {
    steps.push(makeStep('VLAN', `${pools.length} VLANs`, () => setVlanPools(world, network, gateway, pools)));
  }
  if (ports?.length) {
    steps.push(makeStep('Ports', `${ports.length} VLANs`, () => setGatewayPorts(world, gateway, ports)));
  }
  if (limits?.[0]) steps.push(makeStep('Bandwidth', '', () => setBandwidth(world, gateway, limits[0])));
  const setRules = () =>
    Object.assign(network.documents, {
      vlanAcl: settings.vlanAclConf ?? network.documents.vlanAcl,
      flowPolicies: settings.gwFlowIpPolicyReq ?? [],
      apLanVlans: settings.kivSingleLanVlan ?? [],
    });
  return [...steps, makeStep('Rules', '', setRules)];
};

/**
 * Returns the steps by which a device takes its new settings, which are in `settings`. `vlans` are those of the whole
 * network.
 */
const stepsOf = (world: World, network: Network, device: Device, settings: Doc, vlans: Doc[]): Step[] => {
  const ssids: SsidEntry[] = settings.ssidReqs ?? settings.nimboApSsidReqs ?? [];
  const ssidNames = ssids.map(({ ssidName }) => ssidName).join(', ');
  const wifiSteps = ssids.length ? [makeStep('Wi-Fi', ssidNames, () => setSsids(world, network, ssids))] : [];
  const vlanIds = vlans.map(({ vlanId }) => Number(vlanId));
  const otherSteps = isSwitch(device)
    ? switchStepsOf(device, settings, vlanIds)
    : gatewayStepsOf(world, network, device, settings);
  return [...wifiSteps, ...otherSteps];
};

const STEP_MS = 3000;

/** Carries out a step and logs whether the device has accepted it. */
const carryOut = (device: Device, step: Step, entry: LogEntry) => {
  try {
    if (device.documents.sceneFault === step.name) throw new Refusal(7000, 'The device refused it');
    step.work();
    entry.status = 'SUCCESS';
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    entry.status = 'FAIL';
    refusedStepsOf(device).push(step);
  }
};

/** Carries out a step as soon as the device is online. */
const startStep = (world: World, device: Device, step: Step, entry: LogEntry) => {
  const isOnline = onlineStatusOf(world, device) === 'ON';
  entry.status = isOnline ? 'RUNNING' : 'OFFLINE';
  if (isOnline) world.clock.after(STEP_MS - 500, () => carryOut(device, step, entry));
  else world.clock.after(STEP_MS, () => startStep(world, device, step, entry));
};

/** Carries out steps on a device, one every three seconds. All of them stand in the network's log at once. */
const runSteps = (world: World, network: Network, device: Device, steps: Step[]) => {
  for (const [index, step] of steps.entries()) {
    const entry = addToLog(world, network, device, step.name, step.note || step.name);
    world.clock.after(index * STEP_MS + 500, () => startStep(world, device, step, entry));
  }
};

/**
 * Answers the request that sets up a network for a kind of place, such as a hotel. Its body has new settings for each
 * device, and the devices take them step by step. The answer tells how long that will take.
 */
const configureNetwork = (request: SimulatedCloudRequest) => {
  const { world, query, body } = request;
  const network = demandWriting(request, networkOf(request, request.params.groupId));
  const rows: Doc[] = Array.isArray(body) ? body : [];
  if (!rows.length) throw new Refusal(3, 'There is nothing to configure');
  const devicesBySn = new Map(devicesOf(world, network).map((device) => [device.serialNumber, device]));
  const foreignRow = rows.find(({ sn }) => !devicesBySn.has(sn));
  if (foreignRow) throw new Refusal(4004, `The device ${foreignRow.sn} does not belong to the network`);
  const vlans = rows.flatMap(({ vlanDhcpConfReqs }) => vlanDhcpConfReqs ?? []);
  const plans = rows.map((settings) => {
    const device = devicesBySn.get(settings.sn) as Device;
    return { device, steps: stepsOf(world, network, device, settings, vlans) };
  });
  for (const { device, steps } of plans) {
    if (onlineStatusOf(world, device) !== 'NEVER_ONLINE') runSteps(world, network, device, steps);
  }
  network.sceneType = `${query.scene_type}`;
  network.documents.sceneRuns = (network.documents.sceneRuns ?? 0) + 1;
  const mostSteps = Math.max(...plans.map(({ steps }) => steps.length));
  return { confPredictSecond: Math.ceil((mostSteps * STEP_MS) / 1000) + 20 };
};

route('POST', '/service/api/sceneconfv2/:groupId/sceneconf/quick', configureNetwork);
route('POST', '/service/api/sceneconfv2/:groupId/sceneconf/withoutgw/quick', configureNetwork);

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
  demandWriting(request, networkOf(request, network.groupId));
  runSteps(world, network, device, refusedStepsOf(device).splice(0));
  return {};
});
