import { tell } from '#/components/overlay/tell';
import { HalfMade } from '#/core/changes/ensureSuccess';
import { Constant } from '#/core/constants/Constant';
import { CompareTwoObj } from '#/core/helpers/data';
import { ipToLong, longToIp } from '#/core/helpers/ipv4';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { hasCloudSettings } from '#/model/devices/getMasterInfo';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import type { NetworkAddresses } from '#/model/scene/needs/limitRules';
import type { Move } from '#/model/scene/needs/limitsAfter';
import { runAllSteps, tryAll } from '#/model/scene/smart/asking';
import { moveBlockedApps, readBlockedApps } from '#/model/scene/smart/blockedAppMoves';
import { moveLimitsSteps } from '#/model/scene/smart/limitSteps';
import { moveRoutes } from '#/model/scene/smart/routeMoves';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { LanEntry } from '#/services/device/wanLan';
import { saveGateway } from './gatewayConfig';
import { type LanForm, withLan } from './lanForm';

type Lan = NetworkAddresses;

const lanOf = ({ ipaddr = '', netmask = '', ipstart = '', limit }: LanEntry = {}): Lan => ({
  address: ipaddr,
  netMask: netmask,
  ipStart: ipstart,
  ipEnd: longToIp(ipToLong(ipstart) + Number(limit || 1) - 1),
});

/** Updates the settings that name a LAN's addresses: blocked applications, speed limits and Internet lines. */
const updateDependents = async ({ network, fromNimbo }: NetworkTarget, moves: Move[]) => {
  const updateInCloud = async () => {
    for (const move of moves) await runAllSteps(moveLimitsSteps(network, ...move));
    await moveRoutes(network, moves);
  };
  await tryAll([
    async () => moveBlockedApps(network, fromNimbo, await readBlockedApps(network, fromNimbo), moves),
    async () => (await hasCloudSettings(network, fromNimbo)) && withSceneSettled(network, true, updateInCloud),
  ]);
};

/** On site the phone may have no Internet. */
export const tellNotUpdated = () => tell('common.notice', I18n.t('createNet.leftBehind'));

/** Updates the settings that name the addresses of LANs. `moves`: the old and the new addresses of each LAN. */
export const updateLanDependents = async (target: NetworkTarget, moves: Move[]): Promise<void> => {
  const realMoves = moves.filter(([oldLan, newLan]) => !CompareTwoObj(oldLan, newLan));
  if (!realMoves.length || !Constant.isVanloApp()) return;
  try {
    await updateDependents(target, realMoves);
  } catch (error) {
    if (target.fromNimbo) throw new HalfMade(sentences(I18n.t('createNet.leftBehind'), reasonOf(error)));
    tellNotUpdated();
  }
};

/** The addresses that the LAN has had since the form was opened. */
export type FormerLans = Lan[];

/** The new address of the gateway, if it gets one. */
export const newAddress = (form: LanForm, before: LanForm) =>
  form.ip === before.ip && form.mask === before.mask ? undefined : form.ip;

/**
 * Changes the gateway's address and the addresses that it gives out, then the settings that name them, such as speed
 * limits. `formerLans`: the addresses since the form was opened, also those of a try that failed.
 */
export const saveLan = async (
  target: NetworkTarget,
  form: LanForm,
  before: LanForm,
  formerLans: FormerLans,
): Promise<void> => {
  let newLan = lanOf();
  const edit = (ports: Parameters<typeof withLan>[0]) => {
    const currentLan = lanOf(ports.lan?.[0]);
    if (!formerLans.some((lan) => CompareTwoObj(lan, currentLan))) formerLans.push(currentLan);
    withLan(ports, form, before);
    newLan = lanOf(ports.lan?.[0]);
  };
  await saveGateway(target, { network: edit }, newAddress(form, before));
  await updateLanDependents(
    target,
    formerLans.map((formerLan) => [formerLan, newLan]),
  );
};
