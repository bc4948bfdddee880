import { Urls } from '#/core/constants/Urls';
import { formatDateTime } from '#/core/helpers/format';
import type { Routes } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { createNewHomeNetwork } from '#/model/create/homeCreation';
import { reasonOfStep, SESSION_ENDED } from '#/model/create/steps';
import { deleteUnfinishedProject, keepOnlyPassword } from '#/model/create/unfinishedProjects';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { joinChangedWifi, readCurrentSsid } from '#/services/device/phoneWifi';
import { readHomes } from '../../project/homes/readHomes';
import { registerHome } from '../registerHome';
import { type NewWifi, settingsOf, type Wishes } from './newWifi';

type Plan = Routes['ConfigHomeNetWork'];

/** The new home's ids. They stay the same through all tries. */
export type Ids = { networkId: string; timeStamp: number };

/** The current step: setting up the router, joining its Wi-Fi, registering the home. */
export type Stage = 'router' | 'wifi' | 'cloud';

/** The seconds that the setup may take. */
export const setupSecondsFor = (isRepeaterConfig = false) => (isRepeaterConfig ? 120 : 60);
const JOIN_TIMEOUT_MS = 40000;
/** If the router hasn't confirmed its settings, there may be no new Wi-Fi to join. */
const UNSURE_JOIN_TIMEOUT_MS = 20000;
/** Kept for opening the next page. */
const RESERVED_SECONDS = 5;

/** Returns the home's record, unless the user has removed the home. */
export const findHome = (lnid: string) =>
  networkStore.queryNetwork({ filter: (network) => network.lnid === lnid && network.syncNimboStatus !== 'DELETE' })[0];

/** Whether the router leads the home, or did until it was reset. */
const isRouterOf = ({ mainDeviceSn, lastMainSn }: NetworkRecord, sn: string) =>
  !!sn && (mainDeviceSn || lastMainSn) === sn;

/** Returns another home that the router led before its reset. */
export const findFormerHome = (sn: string, lnid: string) =>
  readHomes().find((home) => home.lnid !== lnid && isRouterOf(home, sn));

/**
 * Returns the name of the new home: the present one, or that of its Wi-Fi, with the time if another home has that name.
 */
const nameOf = ({ curNetWork }: Plan, { g2WifiName }: Wishes, { networkId }: Ids) => {
  if (curNetWork?.networkName) return curNetWork.networkName;
  const isNamesake = ({ networkName, lnid }: { networkName?: string; lnid: string }) =>
    networkName === g2WifiName && lnid !== networkId;
  const isTaken = networkStore.queryNetwork({ filter: isNamesake }).length > 0;
  return isTaken ? `${g2WifiName}_${formatDateTime(new Date(), 'ddhhmm')}` : g2WifiName;
};

type HomeSettings = ReturnType<typeof settingsOf>;

const trackSetup = (
  { networkData, isRepeaterConfig = false, isNeedConfigWan = false }: Plan,
  wishes: Wishes,
  lnid: string,
) => {
  const { channel = '', authMode = '', rssi = '' } = wishes.upstream ?? {};
  const kind = { isRepeaterConfig, isNeedConfigWan, isDualfrequency: !isRepeaterConfig };
  const reportFields = { isSameWfiPsd: wishes.isSameWfiPsd, repeaterChannel: channel, authMode, rssi, lnid };
  const context = { network: networkData, mainDevice: networkData.masterList?.[0] };
  trackEvent(eventRecords.evClickNwConf, { ...kind, ...reportFields }, context);
};

/**
 * Sends the settings to the router. If its session ends meanwhile, sends them again with a new one, which continues
 * where it stopped.
 */
const configureRouter = async (plan: Plan, { networkId, timeStamp }: Ids, settings: HomeSettings) => {
  const { networkData, isRepeaterConfig = false, isNeedConfigWan = false, wanconfig } = plan;
  const router = [Urls.kestro, networkData, networkId, timeStamp, networkData.kestroUserToken ?? ''] as const;
  const request = { wanConfigMap: {}, currentRoute: 1, ...wanconfig, ...settings };
  const configure = () => createNewHomeNetwork(...router, request, isNeedConfigWan, isRepeaterConfig);
  const firstReply = await configure();
  return firstReply.code === SESSION_ENDED ? configure() : firstReply;
};

/** Notes the new passwords of a router that repeats another Wi-Fi. It registers itself with the cloud later. */
const noteRepeater = async (lnid: string, { networkMgrPwd: kestroPassword, ssidList }: HomeSettings, sn?: string) => {
  // The home may exist already.
  if (findHome(lnid)) {
    const setUpAt = Date.now();
    await networkStore.updateNetwork({ lnid, kestroPassword, ssidList, mainSsid: ssidList[0]?.ssidName, setUpAt });
  }
  await keepOnlyPassword(sn);
};

/**
 * Sets up the router as a home, with what the user has entered (`wishes`), lets the phone join its new Wi-Fi, and
 * registers the home with the cloud. Calls `onStage` as each of these begins. Returns whether the cloud has the home; a
 * router that repeats another Wi-Fi is registered later. Throws if the router isn't set up, or if that remains unknown.
 */
export const createHome = async (
  plan: Plan,
  wishes: Wishes,
  ids: Ids,
  onStage: (stage: Stage) => void,
): Promise<{ isSyncOK: boolean }> => {
  const { networkData, ssidName, isRepeaterConfig = false } = plan;
  const { masterList: routers = [] } = networkData;
  const { networkId: lnid } = ids;
  const sn = routers[0]?.serialNumber;
  const context = { network: networkData, mainDevice: routers[0] };
  const until = Date.now() + (setupSecondsFor(isRepeaterConfig) - RESERVED_SECONDS) * 1000;
  const settings = settingsOf(wishes, lnid, nameOf(plan, wishes, ids));
  const [wifi] = settings.ssidList as [NewWifi];
  trackSetup(plan, wishes, lnid);
  // After an earlier try, the phone may be on the new Wi-Fi, which then gets another password.
  const oldSsid = (await readCurrentSsid()) || ssidName;

  onStage('router');
  const { code, msg, isUnanswered, isRefused } = await configureRouter(plan, ids, settings);
  trackEvent(eventRecords.rspNwConf, { code, msg, lnid }, context);
  const isConfigured = code === 0;
  // The last step sets the Wi-Fi, and the home's record is stored just before. The router may have carried out that
  // step without an answer.
  const isOnlyWifiLeft = findHome(lnid)?.mainDeviceSn === sn;
  const mayBeConfigured = isRepeaterConfig ? isUnanswered : isOnlyWifiLeft && !isRefused;
  const notSetUp = () => new Error(reasonOfStep(msg) || I18n.t('createNet.notSetUp'));
  if (!isConfigured && !mayBeConfigured) throw notSetUp();

  // The application may end while the phone joins.
  if (isConfigured && isRepeaterConfig) await noteRepeater(lnid, settings, sn);
  onStage('wifi');
  const joinUntil = Date.now() + (isConfigured ? JOIN_TIMEOUT_MS : UNSURE_JOIN_TIMEOUT_MS);
  const joinResult = await joinChangedWifi(wifi.ssidName, wifi.password ?? '', oldSsid, { until: joinUntil });
  // The new Wi-Fi proves that the router has taken the settings.
  if (!isConfigured && joinResult !== 0) {
    const isStillOnOldWifi = (await readCurrentSsid()) === oldSsid;
    throw isStillOnOldWifi ? notSetUp() : new Error(I18n.t('createNet.maybeSetUp', { name: wifi.ssidName }));
  }
  if (isRepeaterConfig) {
    if (!isConfigured) await noteRepeater(lnid, settings, sn);
    return { isSyncOK: false };
  }
  await deleteUnfinishedProject(sn);
  await networkStore.updateNetwork({ lnid, setUpAt: Date.now() });

  onStage('cloud');
  const configuredAt = Date.now();
  const isSyncOK = await registerHome(lnid, routers, until, { stop: false });
  trackEvent(eventRecords.rspNwResult, { isSyncOK, isRepeaterConfig, useTime: Date.now() - configuredAt }, context);
  return { isSyncOK };
};
