import type { ChangeProgress, Step } from '#/core/changes/runSteps';
import { runStepsAndReport } from '#/core/changes/runStepsAndReport';
import type { PortMarks } from '#/features/sceneConfig';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { IPTV_MARK } from '#/model/scene/config/SceneChange';
import { portMarkOf } from '#/model/scene/config/SceneSwitch';
import type { IptvItem } from '#/model/scene/config/SceneWorkConfig';
import { IPTV_NAME } from '#/model/scene/config/sceneDefaults';
import { changeScene } from '#/model/scene/config/waitForDevices';
import { isPortIn } from '#/model/scene/needs/gatewayPorts';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { demandDone } from '#/model/scene/smart/asking';
import { readPortVlans } from '#/model/scene/smart/gatewayMarks';
import { getSmartSceneIptvInfo } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { initSmartSceneGwInfo } from '#/model/scene/smart/initSmartSceneGwInfo';
import { saveTelevisionSteps } from '#/model/scene/smart/iptvWrites';
import { memberOf } from '#/model/scene/smart/memberPorts';
import { initSmartSceneSwList } from '#/model/scene/smart/switchPanels';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { inUse, readBusinesses } from '../area/readPlan';
import { markedPortsOf, markLanPorts, type PortChange, type PortEdits, portEditsOf, readOwnPorts } from './ownPorts';
import { type PortSituation, situationOf } from './readPorts';
import { withUnlisted } from './unlisted';

/** Reads the ports for television: the gateway's own, or behind a command-line router those of switches. */
export const readTvPorts = async (network: NetworkRecord, item: IptvItem): Promise<PortSituation> => {
  if (getNetworkType(network) === 'ovra') {
    return situationOf(demandDone(await initSmartSceneGwInfo(network, [], [item], true)));
  }
  const { loqDevList } = demandDone(await initSmartSceneSwList(network, true));
  return situationOf({ code: 0, msg: '' }, loqDevList);
};

/** Applies the user's changes of a selection to the current one. */
const mergeSelections = (before: string[], after: string[], current: string[]): string[] => {
  const keptValues = current.filter((value) => after.includes(value) || !before.includes(value));
  const addedValues = after.filter((value) => !before.includes(value) && !current.includes(value));
  return [...keptValues, ...addedValues];
};

/** Applies the user's changes to television as the network has it now. If it has none, the form counts as it is. */
const mergeTelevision = (current: IptvItem, before: IptvItem, after: IptvItem): IptvItem => {
  if (!current.isOpen) return { ...after, isOpen: true };
  return {
    ...current,
    vlan: before.vlan === after.vlan ? current.vlan : after.vlan,
    kivSelected: mergeSelections(before.kivSelected, after.kivSelected, current.kivSelected),
  };
};

type TvForm = { network: NetworkRecord; initialData: IptvItem };

/** Lasts as long as the form. */
export type TvDraft = {
  /** How far the current change has come. */
  progress?: ChangeProgress;
  /** What the form has saved last. */
  saved?: { item: IptvItem; ports: PortMarks };
};

/** Returns how the user has changed television's ports with this mark. `current`: television as the network has it. */
const tvPortEditsOf = (ports: PortChange, mark: number, current: IptvItem): PortEdits => {
  const portEdits = portEditsOf(ports, mark);
  // The gateway has only one port for television, so a newly chosen one replaces the current one.
  const hasNewLanPort = mark === IPTV_MARK && [...(portEdits.before ?? [])].join() !== [...portEdits.after].join();
  return current.isOpen && !hasNewLanPort ? portEdits : { ...portEdits, before: undefined };
};

/**
 * Returns the steps that save the user's changes to television: its VLAN, ports and access points. What other users
 * have changed since the form was opened stays. Throws if the changes conflict with another network or Wi-Fi.
 */
const planSteps = async ({ network, initialData }: TvForm, item: IptvItem, ports: PortChange): Promise<Step[]> => {
  const usesGatewayPorts = getNetworkType(network) === 'ovra';
  const currentTv = await getSmartSceneIptvInfo(network);
  const oldTelevision = currentTv.isOpen ? currentTv : undefined;
  const television = mergeTelevision(currentTv, initialData, item);
  // On a gateway's ports, television has a mark of its own.
  const portEdits = tvPortEditsOf(ports, usesGatewayPorts ? IPTV_MARK : portMarkOf(initialData), currentTv);
  const member = memberOf(television, IPTV_NAME, oldTelevision?.vlan);
  // This may take long, so it comes before the other reads.
  const loqDevList = usesGatewayPorts ? [] : await readOwnPorts(network, member, ports.after.loqDevList, portEdits);
  const [{ vlans, wirelessList, lineNetList }, wanVlanList, portVlans] = await Promise.all([
    readBusinesses(network),
    readWanVlans(network),
    usesGatewayPorts ? readPortVlans(network, gatewaySnOf(network)) : [],
  ]);
  const otherBusinesses = withUnlisted(vlans, inUse([...wirelessList, ...lineNetList])).filter(
    ({ workName }) => workName !== IPTV_NAME,
  );
  const { success, msg } = checkItemParams(television, otherBusinesses, { wanVlanList });
  if (!success) throw new Error(msg);

  /** For each of the gateway's LAN ports, whether television has it now. */
  const hasLanPorts = ports.after.vuPortSelected.map((_, position) =>
    isPortIn(portVlans, Number(currentTv.vlan), position),
  );
  const markedPorts = { loqDevList, vuPortSelected: markLanPorts(hasLanPorts, portEdits, IPTV_MARK) };
  const fromNimbo = true;
  return saveTelevisionSteps(network, fromNimbo, television, oldTelevision, markedPorts, otherBusinesses);
};

/**
 * Saves television in the cloud, which configures the devices. Returns the time from which their commands count, in
 * seconds.
 */
export const saveTv = async (form: TvForm, item: IptvItem, ports: PortChange, draft: TvDraft): Promise<number> => {
  const { progress = {}, saved } = draft;
  draft.progress = progress;
  const chosenPorts = [IPTV_MARK, portMarkOf(item)].map((mark) => [...markedPortsOf(ports.after, mark)]);
  const latestForm = { ...form, initialData: saved?.item ?? form.initialData };
  const latestPorts = { ...ports, before: saved?.ports ?? ports.before };
  const startedAt = await changeScene(form.network, () =>
    runStepsAndReport(progress, [item, chosenPorts], () => planSteps(latestForm, item, latestPorts)),
  );
  draft.saved = { item, ports: ports.after };
  return startedAt;
};
