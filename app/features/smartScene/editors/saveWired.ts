import { getTimeStamp } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import type { PortMarks } from '#/features/sceneConfig';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { markOf } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { IPTV_NAME } from '#/model/scene/config/sceneDefaults';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { demandDone } from '#/model/scene/smart/asking';
import { basicCheck, checkUnusedVlan } from '#/model/scene/smart/checks';
import { isIn, readPortVlans } from '#/model/scene/smart/gatewayMarks';
import { initSmartSceneSwList } from '#/model/scene/smart/switchPanels';
import { recordOf } from '#/model/scene/smart/vlanRecords';
import { deleteSmartSceneLineNet, setSmartSceneLineNet } from '#/model/scene/smart/wiredWrites';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';
import { inUse, readBusinesses } from '../area/readPlan';
import type { BusinessParams } from '../area/routes';
import { changedOver } from '../area/saveWifi';
import {
  markLanPorts,
  markSwitchPorts,
  type PortChange,
  type PortTry,
  type PortWish,
  portsWith,
  wishOf,
} from './ownPorts';
import { withUnlisted } from './unlisted';

type Wired = SceneBusinessItem;
type WanVlans = BusinessParams['wanVlanList'];

const words = (key: string, params?: object) => I18n.t(`NetSceneSmart.${key}`, params);

/** Why a wired business can't be set up beside the others. `present`: itself as it is among them. Wi-Fis may share its VLAN. */
export const faultOfWired = (
  item: Wired,
  vlans: VlanPool[],
  all: Wired[],
  present: Wired | undefined,
  wanVlanList: WanVlans,
): string | undefined => {
  // By that name television is known.
  if (item.workName === IPTV_NAME) return words('nameOfTelevision', { name: IPTV_NAME });
  // Of two with one name the list would show one.
  const isNamesake = ({ workType, workName }: Wired) => workType === 'lineNet' && workName === item.workName;
  if (item.workName !== present?.workName && all.some(isNamesake)) return words('sameName');
  if (!basicCheck(item, vlans)) return words('repeatWithDefaultIp');
  const hasAddresses = ({ vlanId }: VlanPool) =>
    all.some(({ vlan, ipRange }) => vlan === `${vlanId}` && !!ipRange.ipaddr);
  const unused = vlans.filter(
    (one) =>
      !isDefaultVlan(one.vlanId) &&
      `${one.vlanId}` !== present?.vlan &&
      (one.networkType === 'NO_USED' || !hasAddresses(one)),
  );
  const clash = checkUnusedVlan(item, unused);
  if (clash.code) return clash.msg;
  const options = { needSetIp: !!item.ipRange.ipaddr, wanVlanList };
  const beside = (workType: Wired['workType']) => all.filter((one) => one !== present && one.workType === workType);
  const wired = checkItemParams(item, beside('lineNet'), options);
  const { success, msg } = wired.success
    ? checkItemParams(item, beside('wireless'), { ...options, canSameVlan: true })
    : wired;
  return success ? undefined : msg;
};

type Place = Pick<Wired, 'vlan' | 'workName'>;

type Try = PortTry & { place: Place; asked: Wired };

/** Lasts as long as the form: what a try that broke off has left is finished by the next one. */
export type Draft = { tries?: Try[] };

type Form = Pick<BusinessParams, 'network' | 'isEdit' | 'initState'>;

/** A number is given again when its VLAN is deleted: only with its name it is the same business. */
const findIn = (all: Wired[], places: Place[]) =>
  all.find(
    (one) =>
      one.workType === 'lineNet' && places.some(({ vlan, workName }) => vlan === one.vlan && workName === one.workName),
  );

const placesOf = ({ isEdit, initState }: Pick<Form, 'isEdit' | 'initState'>, { tries = [] }: Draft): Place[] => [
  ...(isEdit ? [initState] : []),
  ...tries.map(({ place }) => place),
];

const readAll = async (network: NetworkRecord) => {
  const { vlans, wirelessList, lineNetList } = await readBusinesses(network);
  return { vlans, all: withUnlisted(vlans, inUse([...wirelessList, ...lineNetList])) };
};

/** The business as it is there. A try that broke off may have left a VLAN behind, which goes with the next one. */
const presentOf = (vlans: VlanPool[], all: Wired[], places: Place[], wanted: string) => {
  const found = findIn(all, places);
  const left = places.find(({ vlan, workName }) => vlan !== wanted && recordOf(vlans, vlan)?.desc === workName);
  return { found, before: found && { ...found, vlan: left?.vlan ?? found.vlan } };
};

const readMarks = async (network: NetworkRecord, item: Wired, shown: PortMarks, wish: PortWish, vlan?: string) => {
  const sn = gatewaySnOf(network);
  const hasLanPorts = getNetworkType(network) === 'ovra' && !!sn && shown.vuPortSelected.length > 0;
  const [switches, table] = await Promise.all([
    shown.loqDevList.length ? initSmartSceneSwList(network, true, []).then(demandDone) : undefined,
    hasLanPorts ? readPortVlans(network, sn) : [],
  ]);
  const inVlan = shown.vuPortSelected.map((_, place) => isIn(table, Number(vlan), place));
  return {
    loqDevList: markSwitchPorts(switches?.loqDevList ?? [], wish, item.keyId, vlan),
    vuPortSelected: hasLanPorts ? markLanPorts(inVlan, wish, markOf(item)) : [],
  };
};

/** Sends a wired business to the cloud, which tells the devices. Gives the moment from which on their commands count. */
export const saveWired = async (
  form: Form,
  item: Wired,
  ports: PortChange,
  wanVlanList: WanVlans,
  draft: Draft,
): Promise<number> => {
  const { network, isEdit, initState } = form;
  const { tries = [] } = draft;
  const [{ vlans, all }, wans] = await Promise.all([readAll(network), wanVlanList ?? readWanVlans(network)]);
  const { found, before } = presentOf(vlans, all, placesOf(form, draft), item.vlan);
  if (isEdit && !found) throw new Error(words('wifiGone', { ssid: initState.workName }));
  const shown = [initState, ...tries.map(({ asked }) => asked)];
  const next = isEdit && found ? changedOver(found, shown, item) : { ...item, key: found?.key ?? item.key };
  const fault = faultOfWired(next, vlans, all, found, wans);
  if (fault) throw new Error(fault);

  const wish = wishOf(ports, markOf(initState), tries);
  const marks = await readMarks(network, next, ports.now, wish, found?.vlan);
  // Each VLAN's interface has a MAC of its own.
  const vuMac = recordOf(vlans, next.vlan)?.vuxLanMac ?? '';
  const begin = getTimeStamp();
  const given = portsWith(marks, markOf(next));
  draft.tries = [...tries, { place: next, asked: item, wanted: wish.wanted, given }];
  const ready = { ...next, ipRange: { ...next.ipRange, vuMac } };
  demandDone(await setSmartSceneLineNet(network, ready, before, marks, all));
  return begin;
};

export const removeWired = async (form: Omit<Form, 'isEdit'>, draft: Draft = {}): Promise<number> => {
  const { network, initState } = form;
  const { all } = await readAll(network);
  const begin = getTimeStamp();
  // Somebody else may have deleted it. What has its VLAN by now stays.
  const now = findIn(all, placesOf({ isEdit: true, initState }, draft)) ?? { ...initState, key: '' };
  demandDone(await deleteSmartSceneLineNet(network, now, all));
  return begin;
};
