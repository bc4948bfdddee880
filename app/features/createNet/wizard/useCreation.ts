import { useEffect, useState } from 'react';
import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { Urls } from '#/core/constants/Urls';
import { commonDelay, getTimeStamp } from '#/core/helpers/time';
import { useIsInFront } from '#/core/inFront';
import { getCreateNetTime, getCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { checkNewNetwork } from '#/model/create/checkNewNetwork';
import { createNewNetwork } from '#/model/create/createNewNetwork';
import { createNewNetworkProject, doStatistics, findRecord } from '#/model/create/newProject';
import { findIntfConflicts } from '#/model/create/newRouter';
import { reasonOfStep, SET_UP_MEANWHILE } from '#/model/create/steps';
import { createLnid } from '#/model/store/names';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import type { Created, Discovered } from '../routes';
import { type Plan, type Stage, useSession } from './creationSession';
import { kindOfWifi } from './findDevice';

const stagesOf = (plan: Plan | undefined): Stage[] =>
  plan?.request.isNeedConfigNet ? ['password', 'lines', 'join', 'start', 'check'] : ['password', 'join', 'check'];

/** Seconds that it usually takes: several lines are slower than one, and so is a router. */
const usualTime = (plan: Plan | undefined, isRouter: boolean) => {
  if (!plan?.request.isNeedConfigNet) return 30;
  return isRouter || plan.request.currentRoute > 1 ? 90 : 60;
};

/** Ends a device's own reason with a full stop, as another sentence follows. */
export const withStop = (reason: string) =>
  reason.replace(/[\u4e00-\u9fff]$/, '$&。').replace(/[\w\u00c0-\u024f\u1e00-\u1eff\u0400-\u04ff)]$/, '$&.');

const ROUTER_LINES_START_MS = 5000;
const GATEWAY_LINES_START_MS = 10000;

/** The latest try to create the project, until the user changes his entries again. */
export type Attempt = {
  /**
   * `offWifi`: it waits until the phone is back on the devices' Wi-Fi. `passwordChanged`: it failed, as the devices have
   * got another password since they were found.
   */
  phase: 'running' | 'offWifi' | 'failed' | 'passwordChanged';
  /** Why it failed. */
  fault?: string;
  /** The devices are configured, whatever the check finds. */
  isConfigured: boolean;
  progress: { stages: Stage[]; stage: Stage; seconds: number };
  /** Continues where it stopped. */
  goOn: () => void;
  skipCheck: () => void;
  /** Lets the user change his entries. */
  revise: () => void;
};

/**
 * Creates a project from the devices that were found: sends them their password and Internet settings, stores the
 * project, and checks the new network. After a failure, the next try continues it. `mainDeviceUrl`: the devices'
 * address if the phone is elsewhere; its Wi-Fi then doesn't matter.
 */
export const useCreation = (
  foundDevices: Discovered,
  isRouter: boolean,
  mainDeviceUrl: string | undefined,
  onCreated: (created: Created) => void,
) => {
  const { networkData, mainDevice, kestroSid, ssidName, resultCount, conflictCount, resultDeviceList } = foundDevices;
  const { networkToJoin } = networkData;
  const { session, changeSession, runInSession } = useSession(mainDevice.serialNumber, networkData, () => ({
    networkId: networkToJoin?.networkId ?? createLnid(mainDevice.serialNumber),
    timeStamp: networkToJoin?.timeStamp ?? getTimeStamp(),
    stage: 'password',
  }));
  const { networkId, timeStamp, plan, stage } = session;
  const setStage = (nextStage: Stage) => changeSession({ stage: nextStage });

  const ids = () => ({ uuid: getCreateNetUuid(), lnid: networkId, sn: mainDevice.serialNumber });
  const reportStart = ({ request, scene }: Plan) => {
    const { networkName, wanConfigMap, isNeedConfigNet } = request;
    const lines = isNeedConfigNet ? Object.entries(wanConfigMap) : [];
    const wan = lines.map(([intf, { proto }]) => ({ intf, proto }));
    collectPTechData({ ...ids(), eventName: 'CONF_START', code: 0, msg: '' }, { networkName, wan, scence: scene });
    trackEvent(eventRecords.evCreateSetNetwork, { lnid: networkId, networkName, deviceCount: resultCount });
  };

  /**
   * Sends the devices their password and Internet lines, then stores the project. Throws the reason if the devices
   * fail.
   */
  const configure = async (plan: Plan) => {
    const { request, scene, alias } = plan;
    const { networkName, networkMgrPwd, isNeedConfigNet } = request;
    const startedAt = Date.now();
    reportStart(plan);

    const devices = [networkData, mainDevice, networkId, timeStamp, kestroSid] as const;
    const host = mainDeviceUrl ?? Urls.kestro;
    const fullRequest = { ...request, placeDue: { scene, alias } };
    const { code, msg, isUnanswered } = await createNewNetwork(host, ...devices, fullRequest, setStage);
    const createNetTakeTime = Date.now() - (getCreateNetTime() ?? startedAt);
    const useTime = Date.now() - startedAt;
    collectPTechData({ ...ids(), eventName: 'CONF_END', code, msg: `${msg}` }, { wifiName: ssidName, useTime });
    // Devices that were set up since they were found have another password.
    if (code === SET_UP_MEANWHILE) changeSession({ isPasswordChanged: true });
    if (isUnanswered) throw new Unanswered();
    if (code !== 0) {
      const reason = reasonOfStep(msg) || I18n.t('createNet2.notConfigured');
      throw new Error(
        code === SET_UP_MEANWHILE ? reason : I18n.t('createNet2.notCreated', { reason: withStop(reason) }),
      );
    }

    const project = { networkId, networkName, networkMgrPwd, mainDevice, networkData, kestroSid, timeStamp };
    const isTunnelCreateNet = !!mainDeviceUrl;
    const network = await createNewNetworkProject({ ...project, createNetTakeTime, isTunnelCreateNet });
    doStatistics(network, resultCount, Date.now() - createNetTakeTime);
    changeSession({ configured: { createNetTakeTime } });
    if (!isNeedConfigNet) return;
    setStage('start');
    await commonDelay(isRouter ? ROUTER_LINES_START_MS : GATEWAY_LINES_START_MS);
  };

  /** Finds lines, even unchanged ones, whose address from outside is in the range of another interface. */
  const findOverlaps = async ({ request }: Plan) => {
    const { routeDevice } = networkData;
    const kinds = Object.values(request.wanConfigMap).map(({ proto }) => proto);
    const lines = { isNeedCheckDhcp: kinds.includes('dhcp'), isNeedCheckPppoe: kinds.includes('pppoe') };
    if (!isRouter || !routeDevice || !(lines.isNeedCheckDhcp || lines.isNeedCheckPppoe)) return [];
    return findIntfConflicts(routeDevice, lines).catch(() => []);
  };

  const check = async () => {
    setStage('check');
    const startedAt = Date.now();
    const result = await checkNewNetwork(networkId, ssidName, mainDeviceUrl);
    trackEvent(eventRecords.evCreateConfigUseTime, { lnid: networkId, useTime: Date.now() - startedAt });
    return result;
  };
  /** Stands for a check that the user has skipped. */
  const skippedCheck = () => ({
    isOnWifi: true,
    isConnectNetwork: false,
    isRefused: false,
    isOnline: false,
    network: findRecord(networkId),
  });

  const isOnWifi = async () => !!mainDeviceUrl || (await checkWifiConnect([{ ssidName }], ssidName)).success;

  /** Configures the devices. Returns false if the phone has left their Wi-Fi: the next try then continues here. */
  const configureIfOnWifi = async (plan: Plan) => {
    setStage('password');
    if (!(await isOnWifi())) return false;
    try {
      await configure(plan);
      return true;
    } catch (error) {
      if (error instanceof Canceled) changeSession({ plan: undefined });
      if (await isOnWifi()) throw error;
      return false;
    }
  };

  /**
   * Configures the devices unless an earlier try has done it, then checks the new network. Returns undefined if the
   * phone has left the devices' Wi-Fi.
   */
  const create = async (plan: Plan, skipsCheck = false): Promise<Created | undefined> => {
    changeSession({ plan, isOffWifi: false, isPasswordChanged: false });
    if (!session.configured && !(await configureIfOnWifi(plan))) return undefined;
    const { network, isOnWifi: isStillOnWifi, ...reachability } = skipsCheck ? skippedCheck() : await check();
    if (!isStillOnWifi || !network) return undefined;
    return {
      network,
      ...reachability,
      networkData,
      mainDevice,
      ssidName,
      resultCount,
      conflictCount,
      resultDeviceList,
      overlaps: reachability.isConnectNetwork ? await findOverlaps(plan) : [],
      sceneSelected: plan.scene || network.sceneType || '',
      createNetTakeTime: session.configured?.createNetTakeTime ?? 0,
      isNeedSetWifi: !networkToJoin?.isFixed && kindOfWifi(network.mainSsid ?? ssidName) !== 'configured',
    };
  };
  const [fault, setFault] = useState<string>();
  const creation = useWrite(
    (...args: Parameters<typeof create>) =>
      runInSession(async () => {
        const created = await create(...args);
        if (!created) changeSession({ isOffWifi: true });
        return created;
      }),
    [],
    (created) => created && onCreated(created),
    { name: `create ${mainDevice.serialNumber}`, setFault },
  );
  const isInFront = useIsInFront();
  // The configuration ended while the screen was closed or covered: only the check is left.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the screen comes to the front
  useEffect(() => {
    if (isInFront && session.configured && session.plan) creation.run(session.plan);
  }, [isInFront]);
  const { isBusy, run } = creation;
  const isConfigured = !!session.configured;

  const phaseOf = (): Attempt['phase'] | undefined => {
    if (isBusy) return 'running';
    if (session.isOffWifi) return 'offWifi';
    if (fault) return session.isPasswordChanged ? 'passwordChanged' : 'failed';
    // The next page is about to open.
    return isConfigured ? 'running' : undefined;
  };
  const phase = plan && phaseOf();
  const attempt: Attempt | undefined = phase && {
    phase,
    fault,
    isConfigured,
    progress: { stages: stagesOf(plan), stage, seconds: usualTime(plan, isRouter) },
    goOn: () => run(plan),
    skipCheck: () => run(plan, true),
    revise: () => changeSession({ plan: undefined, isOffWifi: false }),
  };
  return { networkId, isBusy, create: (newPlan: Plan) => run(newPlan), attempt };
};
