import { Canceled } from '#/core/changes/Canceled';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { addNoAnswerHint } from '#/core/helpers/phoneWords';
import { judgeNewVersion, judgeNewVersionRealse } from '#/core/helpers/version';
import { settings } from '#/core/settings';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { LEGACY_BRIDGE_MODELS } from '#/model/catalog/models';
import { deleteUnfinishedProject, readUnfinishedProjects } from '#/model/create/unfinishedProjects';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { createLnid } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { type BridgeNetworkId, nbGetMgrWireless, nbGetNetworkId } from '#/services/device/bridges/bridgeDocuments';
import { hasNoList, readBridgePairs } from '#/services/device/bridges/bridgePairs';
import { getWifiName, isBridgeWifi, type WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { errorMessage } from '#/services/device/DeviceError';
import { ping } from '#/services/device/measurement';
import type { BridgeAccess } from '../access/BridgeAccess';
import { isIn, isWithoutNetwork } from '../access/belonging';
import { keepAccess } from '../access/bridgeSession';
import { loginToBridge, NoBridge } from '../access/loginToBridge';
import { failsWith, withReason } from '../access/withReason';
import type { NewBridges } from '../routes';
import { adoptProject, findProject } from './bridgeProject';
import { bridgesOf } from './loadBridges';

export type ExaminedBridge =
  /** It belongs to a project, which is now stored on the phone. */
  | { kind: 'known'; network: NetworkRecord }
  /** Its model needs a project of the older kind. */
  | { kind: 'legacy'; productClass: string }
  | { kind: 'outdated' }
  | { kind: 'new'; found: NewBridges };

const OLDEST_VERSION_WITH_PROJECTS = { generation: 18, release: '06192822' };

const canHaveProject = (version?: string) =>
  judgeNewVersion(version, OLDEST_VERSION_WITH_PROJECTS.generation) &&
  judgeNewVersionRealse(version, OLDEST_VERSION_WITH_PROJECTS.release);

type UnfinishedProject = NonNullable<NewBridges['begun']>;

/**
 * Signs in to the wireless bridge whose Wi-Fi the phone is on. Tries the passwords that it may have, also those of
 * unfinished projects, then asks the user.
 */
const login = async (wifiName: string, unfinishedProjects: UnfinishedProject[]): Promise<BridgeAccess> => {
  const weburl = settings.endpoints.kestro254;
  const echo = await ping(new URL(weburl).hostname, 1);
  if (echo?.lossRate === 100) throw new Error(addNoAnswerHint(I18n.t('netBridgeMng.connectCorrectBridgeEquipment')));
  const [network] = networkStore.queryNetwork({
    filter: ({ ssidList }) => !!ssidList?.some(({ ssidName }) => ssidName === wifiName),
  });
  /**
   * The bridge may already have the password of an unfinished project, also of one that was begun at the link's other
   * end.
   */
  const nearbyProjects = unfinishedProjects.filter(({ foundOn = '' }) => foundOn === wifiName || isBridgeWifi(foundOn));
  const likelyProject = nearbyProjects.find(({ foundOn }) => foundOn === wifiName) ?? nearbyProjects[0];
  const passwords = {
    kestroPsd: network?.kestroPassword,
    kestroPassword: DEVICE_FACTORY_PASSWORD,
    triedPassword: likelyProject?.networkMgrPwd,
    formerPasswords: nearbyProjects.flatMap(({ networkMgrPwd, formerPasswords = [] }) => [
      networkMgrPwd,
      ...formerPasswords,
    ]),
  };
  const access = await loginToBridge(weburl, passwords, wifiName).catch((error) => {
    if (error instanceof NoBridge) throw new Error(I18n.t('netBridgeMng.connectCorrectBridgedevice'));
    // A user who cancels may not know the password.
    throw error instanceof Canceled ? new Error(I18n.t('netBridgeMng.resetdeviceAndAddAgain')) : error;
  });
  return { ...access, wifiName };
};

/** An id begins with the serial number of the bridge at which its project was begun. */
const serialPartOf = (lnid: string) => lnid.slice(0, lnid.lastIndexOf('-') + 1);

/**
 * Returns whether a new project can take the bridge: it belongs to none, to this one already, or to another that was
 * begun at the same bridge and never finished.
 */
export const isFree = (bridge: WdsPairDevice, { lnid }: NetworkRecord) =>
  isWithoutNetwork(bridge) || `${bridge.networkId}`.startsWith(serialPartOf(lnid) || lnid);

/** Reads the pairs that a new bridge lists. If that fails, the error says what may help. */
const listNewPairs: typeof readBridgePairs = (...args) =>
  readBridgePairs(...args).catch((error) => {
    const advice = I18n.t('netBridgeMng.checkBridgeIsProperly');
    throw new Error(
      hasNoList(error)
        ? `${error.message}\n${advice}`
        : withReason('netBridgeMng.intelligentDiscoveryDeviceFailed', error),
    );
  });

/**
 * Returns whether another user has finished the project: he gives the bridges a password of his own. `password`: the
 * bridges' current one.
 */
export const isFinished = (
  { kestroPassword, networkMgrPwd, formerPasswords = [] }: UnfinishedProject,
  password: string | undefined,
): boolean => ![DEVICE_FACTORY_PASSWORD, kestroPassword, networkMgrPwd, ...formerPasswords].includes(password);

/**
 * Returns the project that another phone has begun here but not finished: its bridges still have the factory password.
 */
const projectOfOtherPhone = (
  { kestroPsd: kestroPassword, sn: mainDeviceSn = '' }: BridgeAccess,
  { networkId, networkName }: BridgeNetworkId,
): UnfinishedProject | undefined => {
  const isUnfinished = kestroPassword === DEVICE_FACTORY_PASSWORD && !isWithoutNetwork({ networkId });
  if (!isUnfinished || findProject(`${networkId}`)) return undefined;
  return { mainDeviceSn, kestroPassword, networkId: `${networkId}`, networkName, networkMgrPwd: '', isFixed: false };
};

/**
 * Returns the project that was begun with one of these bridges but never finished, here or on another phone.
 * `networkInfo`: the project that the connected bridge names.
 */
const findUnfinishedProject = (
  unfinishedProjects: UnfinishedProject[],
  access: BridgeAccess,
  networkInfo: BridgeNetworkId,
  bridges: WdsPairDevice[],
): UnfinishedProject | undefined => {
  const isStillUnfinished = (project: UnfinishedProject) => {
    const isFinishedByOther = isIn(networkInfo, project.networkId) && isFinished(project, access.kestroPsd);
    return !findProject(project.networkId) && !isFinishedByOther;
  };
  const hasBridge = ({ networkId }: UnfinishedProject) =>
    isIn(networkInfo, networkId) || bridges.some((bridge) => isIn(bridge, networkId));
  return (
    unfinishedProjects.find((project) => isStillUnfinished(project) && hasBridge(project)) ??
    projectOfOtherPhone(access, networkInfo)
  );
};

/** Reads the bridges that are linked with a new one, and what is needed to create their project. */
const readNewBridges = async (
  access: BridgeAccess & { kestroSid?: string },
  networkInfo: BridgeNetworkId,
  unfinishedProjects: UnfinishedProject[],
): Promise<NewBridges> => {
  const { weburl, kestroSid, sn = '' } = access;
  const pairs = await listNewPairs(weburl, kestroSid, sn);
  const bridges = bridgesOf(pairs.wdsList);
  const unfinishedProject = findUnfinishedProject(unfinishedProjects, access, networkInfo, bridges);
  const mgrwifiConfig = await nbGetMgrWireless(weburl, kestroSid, true).catch((error) => {
    console.log('the Wi-Fi of the bridges is unread:', errorMessage(error));
    return undefined;
  });
  const network: NetworkRecord = {
    lnid: unfinishedProject?.networkId ?? createLnid(sn),
    kestroPassword: access.kestroPsd,
    ssidList: bridges.map(({ mac }) => ({ ssidName: getWifiName(mac) })),
  };
  const deviceInfo = { ...access, networkInfo };
  return { network, fromNimbo: false, deviceInfo, ...pairs, mgrwifiConfig, begun: unfinishedProject };
};

/**
 * Signs in to the wireless bridge whose Wi-Fi the phone is on, and finds out what to do with it. It may be of an older
 * model, have firmware that is too old, belong to a project, or be new. It is also new if its project was begun but
 * never finished. Stores the project that it belongs to, if the phone doesn't have it yet.
 */
export const examineBridge = async (wifiName: string): Promise<ExaminedBridge> => {
  const unfinishedProjects = await readUnfinishedProjects();
  const access = await login(wifiName, unfinishedProjects);
  const { weburl, kestroSid, sysinfo } = access;
  const productClass = (sysinfo?.product_class || LEGACY_BRIDGE_MODELS[0] || '').toUpperCase();
  if (LEGACY_BRIDGE_MODELS.includes(productClass)) return { kind: 'legacy', productClass };
  if (!canHaveProject(sysinfo?.software_version)) {
    const result = I18n.t('netBridgeMng.deviceVersionOld');
    trackEvent(eventRecords.evBridgeCreateResult, { result, isCloud: false });
    return { kind: 'outdated' };
  }
  const networkInfo = await nbGetNetworkId(weburl, kestroSid, true).catch(
    failsWith('netBridgeMng.makeSureBridgeIsProperly'),
  );
  const hasProject =
    !isWithoutNetwork(networkInfo) && !findUnfinishedProject(unfinishedProjects, access, networkInfo, []);
  if (hasProject) {
    // Begun on this phone, but finished since, perhaps by another user.
    const finishedProject = unfinishedProjects.find(({ networkId }) => isIn(networkInfo, networkId));
    void deleteUnfinishedProject(finishedProject?.mainDeviceSn);
    return { kind: 'known', network: await adoptProject(access, networkInfo) };
  }
  const newBridges = await readNewBridges(access, networkInfo, unfinishedProjects);
  keepAccess(newBridges, newBridges.deviceInfo);
  return { kind: 'new', found: newBridges };
};
