import type { ChangeProgress, Step } from '#/core/changes/runSteps';
import { runStepsAndReport } from '#/core/changes/runStepsAndReport';
import type { PortMarks } from '#/features/sceneConfig';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { IPTV_MARK } from '#/model/scene/config/SceneChange';
import { markOf } from '#/model/scene/config/SceneSwitch';
import type { IptvItem } from '#/model/scene/config/SceneWorkConfig';
import { IPTV_NAME } from '#/model/scene/config/sceneDefaults';
import { changeScene } from '#/model/scene/config/waitForDevices';
import { isIn } from '#/model/scene/needs/gatewayPorts';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { demandDone } from '#/model/scene/smart/asking';
import { readPortVlans } from '#/model/scene/smart/gatewayMarks';
import { getSmartSceneIptvInfo } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { initSmartSceneGwInfo } from '#/model/scene/smart/initSmartSceneGwInfo';
import { tvSteps } from '#/model/scene/smart/iptvWrites';
import { initSmartSceneSwList } from '#/model/scene/smart/switchPanels';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { inUse, readBusinesses } from '../area/readPlan';
import { markLanPorts, markSwitchPorts, type PortChange, portsWith, wishOf } from './ownPorts';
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

/** Applies the user's changes of a selection to the present one. */
const merged = (before: string[], after: string[], current: string[]): string[] => [
  ...current.filter((one) => after.includes(one) || !before.includes(one)),
  ...after.filter((one) => !before.includes(one) && !current.includes(one)),
];

type Tv = { network: NetworkRecord; initialData: IptvItem };

/** Lasts as long as the form. */
export type TvDraft = {
  /** How far the present change has come. */
  progress?: ChangeProgress;
  /** What the form has saved last. */
  saved?: { item: IptvItem; ports: PortMarks };
};

const settle = async ({ network, initialData }: Tv, item: IptvItem, ports: PortChange): Promise<Step[]> => {
  const isOvra = getNetworkType(network) === 'ovra';
  const sn = gatewaySnOf(network);
  const [current, { vlans, wirelessList, lineNetList }, wanVlanList, table, switches] = await Promise.all([
    getSmartSceneIptvInfo(network),
    readBusinesses(network),
    readWanVlans(network),
    isOvra ? readPortVlans(network, sn) : [],
    isOvra ? undefined : initSmartSceneSwList(network, true, []).then(demandDone),
  ]);
  const isThere = current.isOpen;
  const isMoved = initialData.vlan !== item.vlan;
  const nextTelevision: IptvItem = {
    ...(isThere ? current : item),
    isOpen: true,
    vlan: isThere && !isMoved ? current.vlan : item.vlan,
    kivSelected: isThere ? merged(initialData.kivSelected, item.kivSelected, current.kivSelected) : item.kivSelected,
  };
  const allBusinesses = withUnlisted(vlans, inUse([...wirelessList, ...lineNetList])).filter(
    ({ workName }) => workName !== IPTV_NAME,
  );
  const { success, msg } = checkItemParams(nextTelevision, allBusinesses, { wanVlanList });
  if (!success) throw new Error(msg);

  const wish = wishOf(ports, isOvra ? IPTV_MARK : markOf(initialData));
  // The gateway has only one port for television, so a newly chosen one replaces the present one.
  const isChosen = isOvra && [...(wish.shown ?? [])].join() !== [...wish.wanted].join();
  if (!isThere || isChosen) wish.shown = undefined;
  const inVlan = ports.current.vuPortSelected.map((_, position) => isIn(table, Number(current.vlan), position));
  const marks = {
    loqDevList: markSwitchPorts(switches?.loqDevList ?? [], wish, nextTelevision.keyId, current.vlan),
    vuPortSelected: markLanPorts(inVlan, wish, IPTV_MARK),
  };
  return tvSteps(network, true, nextTelevision, isThere ? current : undefined, marks, allBusinesses);
};

/** Saves television in the cloud, which configures the devices. Returns the time from which their commands count, in seconds. */
export const saveTv = async (tv: Tv, item: IptvItem, ports: PortChange, draft: TvDraft): Promise<number> => {
  const { progress = {}, saved } = draft;
  draft.progress = progress;
  const { vuPortSelected, loqDevList } = ports.current;
  const chosen = [IPTV_MARK, markOf(item)].map((mark) => [...portsWith({ vuPortSelected, loqDevList }, mark)]);
  const work = () =>
    settle({ ...tv, initialData: saved?.item ?? tv.initialData }, item, {
      ...ports,
      before: saved?.ports ?? ports.before,
    });
  const begin = await changeScene(tv.network, () => runStepsAndReport(progress, [item, chosen], work));
  draft.saved = { item, ports: ports.current };
  return begin;
};
