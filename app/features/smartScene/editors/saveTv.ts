import { getTimeStamp } from '#/core/helpers/time';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { markOf } from '#/model/scene/config/SceneSwitch';
import type { IptvItem } from '#/model/scene/config/SceneWorkConfig';
import { IPTV_NAME } from '#/model/scene/config/sceneDefaults';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { demandDone } from '#/model/scene/smart/asking';
import { isIn, readPortVlans } from '#/model/scene/smart/gatewayMarks';
import { getSmartSceneIptvInfo } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { IPTV_MARK, initSmartSceneGwInfo } from '#/model/scene/smart/initSmartSceneGwInfo';
import { setSmartSceneIptv } from '#/model/scene/smart/iptvWrites';
import { initSmartSceneSwList } from '#/model/scene/smart/switchPanels';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { inUse, readBusinesses } from '../area/readPlan';
import { markLanPorts, markSwitchPorts, type PortChange, type PortTry, portsWith, wishOf } from './ownPorts';
import { type PortSituation, situationOf } from './readPorts';
import { withUnlisted } from './unlisted';

/** Where television can come in: at the gateway's own ports, or at switches behind a router of command lines. */
export const readTvPorts = async (network: NetworkRecord, item: IptvItem): Promise<PortSituation> => {
  if (getNetworkType(network) === 'ovra') {
    return situationOf(demandDone(await initSmartSceneGwInfo(network, [], [item], true)));
  }
  const { loqDevList } = demandDone(await initSmartSceneSwList(network, true));
  return situationOf({ code: 0, msg: '' }, loqDevList);
};

/** What the user has ticked and unticked, laid over what is ticked by now. */
const merged = (before: string[], after: string[], now: string[]): string[] => [
  ...now.filter((one) => after.includes(one) || !before.includes(one)),
  ...after.filter((one) => !before.includes(one) && !now.includes(one)),
];

type Tv = { network: NetworkRecord; initialData: IptvItem };

/** Lasts as long as the form: what a try that broke off has left is finished by the next one. */
export type TvDraft = { tries?: (PortTry & { asked: IptvItem })[] };

/** Sends television to the cloud, which tells the devices. Gives the moment from which on their commands count. */
export const saveTv = async (
  { network, initialData }: Tv,
  item: IptvItem,
  ports: PortChange,
  draft: TvDraft,
): Promise<number> => {
  const isOvra = getNetworkType(network) === 'ovra';
  const sn = gatewaySnOf(network);
  const [present, { vlans, wirelessList, lineNetList }, wanVlanList, table, switches] = await Promise.all([
    getSmartSceneIptvInfo(network),
    readBusinesses(network),
    readWanVlans(network),
    isOvra ? readPortVlans(network, sn) : [],
    isOvra ? undefined : initSmartSceneSwList(network, true, []).then(demandDone),
  ]);
  const isThere = present.isOpen;
  const { tries = [] } = draft;
  const shown = [initialData, ...tries.map(({ asked }) => asked)];
  const isMoved = shown.some(({ vlan }) => vlan !== item.vlan);
  const next: IptvItem = {
    ...(isThere ? present : item),
    isOpen: true,
    vlan: isThere && !isMoved ? present.vlan : item.vlan,
    kivSelected: isThere
      ? shown.reduce((now, before) => merged(before.kivSelected, item.kivSelected, now), present.kivSelected)
      : item.kivSelected,
  };
  const all = withUnlisted(vlans, inUse([...wirelessList, ...lineNetList])).filter(
    ({ workName }) => workName !== IPTV_NAME,
  );
  const { success, msg } = checkItemParams(next, all, { wanVlanList });
  if (!success) throw new Error(msg);

  const wish = wishOf(ports, isOvra ? IPTV_MARK : markOf(initialData), tries);
  // The gateway has one port for it: whoever chooses one means no other.
  const isChosen = isOvra && wish.shown.some((had) => [...had].join() !== [...wish.wanted].join());
  if (!isThere || isChosen) wish.shown = [];
  const inVlan = ports.now.vuPortSelected.map((_, place) => isIn(table, Number(present.vlan), place));
  const begin = getTimeStamp();
  const marks = {
    loqDevList: markSwitchPorts(switches?.loqDevList ?? [], wish, next.keyId, present.vlan),
    vuPortSelected: markLanPorts(inVlan, wish, IPTV_MARK),
  };
  const given = portsWith(marks, isOvra ? IPTV_MARK : markOf(next));
  draft.tries = [...tries, { asked: item, wanted: wish.wanted, given }];
  demandDone(await setSmartSceneIptv(network, true, next, isThere ? present : undefined, marks, all));
  return begin;
};
