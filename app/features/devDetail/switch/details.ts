import { _getVlanMode } from '#/components/switch/switchPage';
import { allSceneList } from '#/model/scene/sceneTables';
import { getPortLoopCommont, getPortLoopNimboCommont } from '#/model/switch/loopGuard';
import { flatten, portObjChangeToArray } from '#/model/switch/panelRows';
import { routeAbilityOf } from '#/model/switch/routeAbility';
import { getSceneConfig2 } from '#/services/cloud/sceneConfig';
import { withTenant } from '#/services/cloud/tenants';
import { getException } from '#/services/switch/cloud/care';
import { getSwitchDhcpSupport } from '#/services/switch/cloud/layer3';
import { getPoePwr } from '#/services/switch/cloud/poe';
import { getPortLinkType, getPortsConfAll } from '#/services/switch/cloud/ports';
import { loqGetPoeInfo } from '#/services/switch/loq/loqPorts';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { readLinks } from './links';
import type { Panel } from './readPanel';
import { groupNumberOf } from './shownPanel';
import { byPort, type Step } from './step';
import { ofCloud, type SwitchInUse } from './switchInUse';
import { readCloudTraffic, readSiteTraffic } from './traffic';

/** Reads the configured speeds and the descriptions of the ports from the cloud. Returns {} if they can't be read. */
export const readSettings: Step = async (device, { slots }) => {
  const ports = portObjChangeToArray(slots).map(({ port }) => port);
  const reply = await ofCloud(device, () => getPortsConfAll(device.item.serialNumber, { ports }));
  if (!reply.success || !reply.data?.length) return {};
  return {
    settings: byPort(
      reply.data,
      ({ port }) => port,
      ({ duplexMode, speed, description }) => ({
        duplexMode,
        duplexModeConf: duplexMode,
        speedConf: speed,
        description,
      }),
    ),
  };
};

/**
 * Reads which kind of device is on each port, as the cloud recognised it or the user marked it. "weizhi" means that it
 * isn't known. Returns {} if they can't be read.
 */
export const readMarks: Step = async (device, { slots }) => {
  const reply = await ofCloud(device, () => getPortLinkType(device.item.serialNumber));
  if (!reply.success) return {};
  const marksByAlias = new Map((reply.data ?? []).map((mark) => [mark.alias, mark]));
  const markOf = ({ alias }: SwitchPort): Partial<SwitchPort> => {
    const {
      deviceType = 'weizhi',
      typeManual = '',
      typeAuto = '',
      needToCheck = false,
    } = marksByAlias.get(alias) ?? {};
    return { deviceType, typeManual, typeAuto, needToCheck };
  };
  return { marks: byPort(portObjChangeToArray(slots), ({ port }) => port, markOf) };
};

/** Reads how much power the ports supply together, and how much they can. Returns {} if that can't be read. */
const readPower: Step = async (device) => {
  const { item, fromNimbo } = device;
  if (fromNimbo) {
    const reply = await ofCloud(device, () => getPoePwr(item.serialNumber));
    const data = reply.success && reply.data;
    return data ? { power: { max: data.maxPower ?? 0, used: data.curPower ?? 0 } } : {};
  }
  const { data } = await loqGetPoeInfo(item.ip ?? '', item.kestroUserToken ?? '');
  return data ? { power: { max: data.maxp ?? 0, used: data.usedp ?? 0 } } : {};
};

/** Reads what a managed switch can do on layer 3. */
const readRouteAbility: Step = async (device) => {
  const { item, fromNimbo, isLoq } = device;
  if (isLoq) return {};
  const ability = await routeAbilityOf(item.productClass || `${item.deviceType ?? ''}`);
  if (!ability.isSupport) return {};
  if (!fromNimbo) return { routeAbility: ability };
  const reply = await ofCloud(device, () => getSwitchDhcpSupport(item.serialNumber));
  return { routeAbility: { ...ability, ...(reply.success && { support_secondary_ip: !!reply.supportSecondaryIp }) } };
};

/** Returns the ports as loop prevention needs them. */
export const guardedPorts = ({ slots, groups }: Panel): SwitchPort[] =>
  slots.flatMap(({ status, data }) =>
    flatten(data).map((port) => ({ ...port, aggregate_port: groupNumberOf(groups, port), slotStatus: status })),
  );

/** Reads whether loop prevention is on. */
export const readLoopState: Step = async ({ network, item, fromNimbo, isLoq }, panel) => {
  const { groupPorts } = panel;
  const ports = guardedPorts(panel);
  const { codeValue, isEnableLoop } = fromNimbo
    ? await withTenant(network, () => getPortLoopNimboCommont(item, isLoq, ports, groupPorts))
    : await getPortLoopCommont(isLoq, ports, item, groupPorts);
  return codeValue === 0 ? { isEnableLoop } : {};
};

export const readVlanMode: Step = async (device) => {
  const vlanMode = await _getVlanMode(device);
  return vlanMode ? { vlanMode } : {};
};

/** Reads the network's scene. `opsIdCount`: how often the cloud has set it up. */
export const readScene: Step = async (device) => {
  const { nimboGroupId, networkScene } = device.network;
  if (!nimboGroupId) return {};
  const reply = await ofCloud(device, () => getSceneConfig2(nimboGroupId));
  if (!reply.success) return {};
  const { sceneType, opsIdCount } = reply;
  const scene = allSceneList.find(({ nimboKey }) => nimboKey === sceneType)?.key ?? networkScene;
  return { scene: opsIdCount ? scene : '' };
};

/** Reads which ports of the network have unusual traffic. */
const readExceptions: Step = async (device) => {
  const { nimboGroupId } = device.network;
  if (!device.fromNimbo || !nimboGroupId) return {};
  const reply = await ofCloud(device, () => getException(nimboGroupId));
  return reply.success ? { exceptions: reply.data ?? [] } : {};
};

/** Returns the quick reads, which each refresh repeats. */
export const stepsFor = ({ fromNimbo, isLoq }: SwitchInUse): Step[] => [
  ...(fromNimbo ? [readCloudTraffic, readSettings, readMarks, readPower] : [readSiteTraffic]),
  ...(!fromNimbo && isLoq ? [readPower] : []),
  readLoopState,
  readVlanMode,
];

/** Reads in the background: they take some seconds more, or need the Internet. */
export const slowSteps: Step[] = [readLinks, readRouteAbility, readExceptions];
