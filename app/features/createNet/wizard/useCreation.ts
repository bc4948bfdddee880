import { useRef, useState } from 'react';
import { Errorcode } from '#/core/constants/Errorcode';
import { Urls } from '#/core/constants/Urls';
import { commonDelay, getTimeStamp } from '#/core/helpers/time';
import { navigate } from '#/core/navigation';
import { getCreateNetTime, getCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { createLnid } from '#/model/store/names';
import type { IntfConflictCheck } from '#/model/wan/WanConfig';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { checkNewNetwork } from '../domain/checkNewNetwork';
import { createNewNetwork } from '../domain/createNewNetwork';
import { createNewNetworkProject } from '../domain/newProject';
import { findIntfConflicts } from '../domain/newRouter';
import type { NetworkConfigRequest } from '../domain/types';
import type { Created, Discovered } from '../routes';
import { kindOfWifi } from './findDevice';

export type Plan = { request: NetworkConfigRequest; scene: string; alias: string };
export type Stage = 'configure' | 'lines' | 'check';

/** The device's own text, or the number of one of ours. */
const reasonOf = (msg: string | number) =>
  Object.values(Errorcode).find(({ code }) => `${code}` === `${msg}`)?.showmsg || `${msg}`;

/** A router takes its lines over sooner than a gateway. */
const ROUTER_LINES = 5000;
const GATEWAY_LINES = 10000;

/** Makes the devices found a network. After a failure, the same network is gone on with. */
export const useCreation = (found: Discovered, isRouter: boolean) => {
  const { networkData, mainDevice, kestroSid, ssidName, resultCount, conflictCount, resultDeviceList } = found;
  const { goesOn } = networkData;
  const [{ networkId, timeStamp }] = useState(() => ({
    networkId: goesOn?.networkId ?? createLnid(mainDevice.serialNumber),
    timeStamp: goesOn?.timeStamp ?? getTimeStamp(),
  }));
  const [stage, setStage] = useState<Stage>('configure');
  /** The user has to join the device's Wi-Fi again before this goes on. */
  const [waiting, setWaiting] = useState<Plan>();
  /** Set once the devices are configured: only the check is left. */
  const configured = useRef<{ createNetTakeTime: number; lines: IntfConflictCheck }>(undefined);

  const configure = async (plan: Plan) => {
    const { request, scene } = plan;
    const { networkName, networkMgrPwd, wanConfigMap, isNeedConfigNet } = request;
    const ids = { uuid: getCreateNetUuid(), lnid: networkId, sn: mainDevice.serialNumber };
    const lines = isNeedConfigNet ? Object.entries(wanConfigMap) : [];
    const wan = lines.map(([intf, { proto }]) => ({ intf, proto }));
    const begun = Date.now();
    collectPTechData({ ...ids, eventName: 'CONF_START', code: 0, msg: '' }, { networkName, wan, scence: scene });
    const deviceCount = resultCount - conflictCount;
    trackEvent(eventRecords.evCreateSetNetwork, { lnid: networkId, networkName, deviceCount });

    const devices = [networkData, mainDevice, networkId, timeStamp, kestroSid] as const;
    const { code, msg, checkIntfConflict } = await createNewNetwork(Urls.kestro, ...devices, request);
    const createNetTakeTime = Date.now() - (getCreateNetTime() ?? begun);
    const useTime = Date.now() - begun;
    collectPTechData({ ...ids, eventName: 'CONF_END', code, msg: `${msg}` }, { wifiName: ssidName, useTime });
    if (code !== 0) throw new Error(reasonOf(msg) || I18n.t('createNet2.notConfigured'));

    const project = { networkId, networkName, networkMgrPwd, mainDevice, networkData, kestroSid, timeStamp };
    await createNewNetworkProject({ ...project, selectedValue: scene, createNetTakeTime });
    configured.current = { createNetTakeTime, lines: checkIntfConflict };
    if (!isNeedConfigNet) return;
    setStage('lines');
    await commonDelay(isRouter ? ROUTER_LINES : GATEWAY_LINES);
  };

  /** A line that got its address from outside may be in the range of another interface. */
  const findOverlaps = async () => {
    const { isNeedCheckDhcp, isNeedCheckPppoe } = configured.current?.lines ?? {};
    const { routeDevice } = networkData;
    if (!isRouter || !routeDevice || !(isNeedCheckDhcp || isNeedCheckPppoe)) return [];
    return findIntfConflicts(routeDevice, { isNeedCheckDhcp, isNeedCheckPppoe }).catch(() => []);
  };

  const creation = useWrite(
    async (plan: Plan): Promise<Created | Plan> => {
      setWaiting(undefined);
      if (!configured.current) {
        setStage('configure');
        if (!(await checkWifiConnect([{ ssidName }], ssidName)).success) return plan;
        await configure(plan);
      }
      setStage('check');
      const { network, isOnWifi, isConnectNetwork, isOnline } = await checkNewNetwork(networkId, ssidName);
      if (!isOnWifi || !network) return plan;
      return {
        ...{ network, isConnectNetwork, isOnline, networkData, mainDevice, ssidName },
        ...{ resultCount, conflictCount, resultDeviceList },
        overlaps: await findOverlaps(),
        sceneSelected: plan.scene,
        sceneAlias: plan.alias,
        networkMgrPwd: plan.request.networkMgrPwd,
        createNetTakeTime: configured.current?.createNetTakeTime ?? 0,
        isNeedSetWifi: !goesOn?.isFixed && kindOfWifi(network.mainSsid ?? ssidName) !== 'configured',
      };
    },
    [],
    (outcome) => ('network' in outcome ? navigate('CreateNetSuccess3', outcome) : setWaiting(outcome)),
  );
  return { networkId, creation, stage, waiting };
};
