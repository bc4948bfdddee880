import { newBusiness } from '#/features/smartScene/area/openBusiness';
import { inUse, type Plan, readPlan } from '#/features/smartScene/area/readPlan';
import { saveWifi } from '#/features/smartScene/area/saveWifi';
import { readMemberPorts } from '#/features/smartScene/editors/readPorts';
import { readTvPorts, saveTv } from '#/features/smartScene/editors/saveTv';
import { saveWired } from '#/features/smartScene/editors/saveWired';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { IPTV_MARK } from '#/model/scene/config/SceneChange';
import { portMarkOf, portsOf, withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { getSmartSceneIptvInfo } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { networkOf } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { World } from '../../../simulator/world';
import type { Button, Sim } from './Change';
import { LIBRARY, OFFICE, sharedAt, tenantOf, welcomeGuests } from './places';

// Open the forms of a scene at the office, and make what has to be there before.

export const wifiRules = { canSetVlan1: true };

export const openScene = async (sim: Sim, lnid = OFFICE): Promise<NetworkRecord> => {
  const network = { ...networkOf(sim, lnid), tenantName: tenantOf(sim, lnid) };
  await perpareCommonData(network, true, false);
  return network;
};

/** Opens the library, where each Wi-Fi has a poster and a login page. Deleted ones have left theirs, too. */
export const openLibrary = async (sim: Sim): Promise<NetworkRecord> => {
  welcomeGuests(sim.world, LIBRARY);
  return openScene(sim, LIBRARY);
};

/** Opens the form of a new Wi-Fi, and fills it in for the kitchen, with a limit. */
export const openNewWifi = async (sim: Sim, givenNetwork?: NetworkRecord) => {
  const network = givenNetwork ?? (await openScene(sim));
  const initState = newBusiness(network, await readPlan(network), 'wireless');
  const speeds = { isLimit: true, mode: 'per_ip', downRateG: '5', upRateG: '2', downRate: '', upRate: '' };
  const wireCfg = { ssidName: 'Kitchen', ssidPassword: 'Kitchen-2026' };
  const kitchen = { ...initState, wireCfg, flowCfg: { ...initState.flowCfg, ...speeds } } as SceneBusinessItem;
  return { form: { network, isEdit: false, initState }, kitchen };
};

/** Makes the same Wi-Fi, and opens it again. */
export const openWifi = async (sim: Sim) => {
  const { form, kitchen } = await openNewWifi(sim);
  await saveWifi(form, kitchen, wifiRules, {});
  const initState = (await readPlan(form.network)).wirelessList.find(({ wireCfg }) => wireCfg.ssidName === 'Kitchen');
  if (!initState) throw new Error('The Wi-Fi was not made.');
  return { form: { ...form, isEdit: true, initState }, kitchen: initState };
};

export const colleagueAddsWifi = (world: World) => {
  const { ssidList } = sharedAt(world, 'office').wireless;
  ssidList.push({ ...ssidList[0], ssidName: 'Terrace', wlanId: '7' });
};

const businessesIn = ({ wirelessList, lineNetList }: Plan) => inUse([...wirelessList, ...lineNetList]);

/** Makes a wired network with two free ports of the first switch, and returns the form in which it can be edited. */
export const openWired = async (sim: Sim) => {
  const network = await openScene(sim);
  const plan = await readPlan(network);
  const initState = { ...newBusiness(network, plan, 'lineNet'), workName: 'Counters' };
  const before = await readMemberPorts(network, businessesIn(plan));
  const isFree = (port: ReturnType<typeof portsOf>[number]) =>
    !port.hasLinkTolvarDev && !port.uplink && Number(port.vlan) === 1;
  const [firstDevice] = before.loqDevList;
  const freePorts = firstDevice ? portsOf(firstDevice).filter(isFree).slice(0, 2) : [];
  const isChosen = (port: number | undefined) => freePorts.some((otherPort) => otherPort.port === port);
  const loqDevList = before.loqDevList.map((device) =>
    withPorts(device, (port) => ({ ...port, portSelectStatus: isChosen(port.port) ? portMarkOf(initState) : -1 })),
  );
  const chosenPorts = { before, after: { ...before, loqDevList } };
  await saveWired({ network, isEdit: false, initState }, initState, chosenPorts, [], {});
  const allBusinesses = businessesIn(await readPlan(network));
  const counters = allBusinesses.find(({ workName }) => workName === 'Counters');
  if (!counters) throw new Error('The wired network was not made.');
  const ports = await readMemberPorts(network, allBusinesses);
  return { form: { network, isEdit: true, initState: counters }, counters, ports: { before: ports, after: ports } };
};

type TvPlace = {
  /** The gateway's port, from 0. */
  port: number;
  /** The access point, from 0. */
  point: number;
  vlan?: string;
};

export const openTv = async (sim: Sim, network: NetworkRecord, { port, point, vlan }: TvPlace): Promise<Button> => {
  const initialData = await getSmartSceneIptvInfo(network);
  const before = await readTvPorts(network, initialData);
  const after = {
    ...before,
    vuPortSelected: before.vuPortSelected.map((_, index) => (index === port ? IPTV_MARK : -1)),
  };
  const points = sim.world.devices.filter((device) => device.networkId === OFFICE && device.productType === 'KIV');
  const kivSelected = points.slice(point, point + 1).map(({ serialNumber }) => serialNumber);
  const item = { ...initialData, isOpen: true, kivSelected, vlan: vlan ?? initialData.vlan };
  const draft = {};
  return () => saveTv({ network, initialData }, item, { before, after }, draft);
};
