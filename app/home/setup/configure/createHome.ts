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

/** They stay the same through all tries. */
export type Ids = { networkId: string; timeStamp: number };

/** The current step: setting up the router, joining its Wi-Fi, registering the home. */
export type Stage = 'router' | 'wifi' | 'cloud';

/** The seconds that the setup may take. */
export const timeFor = (isRepeaterConfig = false) => (isRepeaterConfig ? 120 : 60);
/** Kept for opening the next page. */
const RESERVED_SECONDS = 5;

export const findHome = (lnid: string) =>
  networkStore.queryNetwork({ filter: (network) => network.lnid === lnid && network.syncNimboStatus !== 'DELETE' })[0];

/** Whether the router leads the home, or did until it was reset. */
const isRouterOf = ({ mainDeviceSn, lastMainSn }: NetworkRecord, sn: string) =>
  !!sn && (mainDeviceSn || lastMainSn) === sn;

/** Returns another home that the router led before its reset. */
export const formerHome = (sn: string, lnid: string) =>
  readHomes().find((home) => home.lnid !== lnid && isRouterOf(home, sn));

const nameOf = ({ curNetWork }: Plan, { g2WifiName }: Wishes, { networkId }: Ids) => {
  if (curNetWork?.networkName) return curNetWork.networkName;
  const isNamesake = ({ networkName, lnid }: { networkName?: string; lnid: string }) =>
    networkName === g2WifiName && lnid !== networkId;
  const isTaken = networkStore.queryNetwork({ filter: isNamesake }).length > 0;
  return isTaken ? `${g2WifiName}_${formatDateTime(new Date(), 'ddhhmm')}` : g2WifiName;
};

/** Sets up the router as a home. Returns whether the cloud has the home. */
export const createHome = async (
  plan: Plan,
  wishes: Wishes,
  ids: Ids,
  onStage: (stage: Stage) => void,
): Promise<{ isSyncOK: boolean }> => {
  const { networkData, ssidName, isRepeaterConfig = false, isNeedConfigWan = false, wanconfig } = plan;
  const { networkId: lnid, timeStamp } = ids;
  const { masterList: routers = [], kestroUserToken = '' } = networkData;
  const until = Date.now() + (timeFor(isRepeaterConfig) - RESERVED_SECONDS) * 1000;
  const settings = settingsOf(wishes, lnid, nameOf(plan, wishes, ids));
  const [wifi] = settings.ssidList as [NewWifi];
  const context = { network: networkData, mainDevice: routers[0] };
  const { channel = '', authMode = '', rssi = '' } = wishes.upstream ?? {};
  const kind = { isRepeaterConfig, isNeedConfigWan, isDualfrequency: !isRepeaterConfig };
  const reportFields = { isSameWfiPsd: wishes.isSameWfiPsd, repeaterChannel: channel, authMode, rssi, lnid };
  trackEvent(eventRecords.evClickNwConf, { ...kind, ...reportFields }, context);

  onStage('router');
  const request = { wanConfigMap: {}, currentRoute: 1, ...wanconfig, ...settings };
  const router = [Urls.kestro, networkData, lnid, timeStamp, kestroUserToken] as const;
  const configure = () => createNewHomeNetwork(...router, request, isNeedConfigWan, isRepeaterConfig);
  const first = await configure();
  // The second try gets a new session, and continues where the first one stopped.
  const reply = first.code === SESSION_ENDED ? await configure() : first;
  const { code, msg, isUnanswered, isRefused } = reply;
  trackEvent(eventRecords.rspNwConf, { code, msg, lnid }, context);

  // The record exists once only the Wi-Fi is left to set. It may have changed even if no answer came.
  const isOnlyWifiLeft = findHome(lnid)?.mainDeviceSn === routers[0]?.serialNumber;
  const isInDoubt = isRepeaterConfig ? isUnanswered : isOnlyWifiLeft && !isRefused;
  const failed = () => new Error(reasonOfStep(msg) || I18n.t('createNet.notSetUp'));
  if (code !== 0 && !isInDoubt) throw failed();
  onStage('wifi');
  const time = code === 0 ? 40000 : 20000;
  const { password = '' } = wifi;
  const isJoined = (await joinChangedWifi(wifi.ssidName, password, ssidName, { until: Date.now() + time })) === 0;
  if (code !== 0 && !isJoined) {
    const isUnchanged = (await readCurrentSsid()) === ssidName;
    throw isUnchanged ? failed() : new Error(I18n.t('createNet.maybeSetUp', { name: wifi.ssidName }));
  }
  const sn = routers[0]?.serialNumber;
  // A router that repeats another Wi-Fi registers itself with the cloud.
  if (isRepeaterConfig) {
    const { networkMgrPwd: kestroPassword, ssidList } = settings;
    // The home may exist already.
    if (findHome(lnid)) {
      const setUpAt = Date.now();
      await networkStore.updateNetwork({ lnid, kestroPassword, ssidList, mainSsid: wifi.ssidName, setUpAt });
    }
    await keepOnlyPassword(sn);
    return { isSyncOK: false };
  }
  await deleteUnfinishedProject(sn);
  await networkStore.updateNetwork({ lnid, setUpAt: Date.now() });

  onStage('cloud');
  const configured = Date.now();
  const isSyncOK = await registerHome(lnid, routers, until, { stop: false });
  trackEvent(eventRecords.rspNwResult, { isSyncOK, isRepeaterConfig, useTime: Date.now() - configured }, context);
  return { isSyncOK };
};
