import { isKumaKov } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getProductTypeInfo } from '#/model/topology/typeCounts';
import type { IntfConflictCheck } from '#/model/wan/WanConfig';
import { kestroPeqClearPortal } from '#/services/device/enrolment';
import { forgetBegun } from './begun';
import { createNewNetworkProject } from './newProject';
import { renewRouter, routerSteps } from './newRouter';
import { setZone } from './setZone';
import { begin, done, groupStep, identityStep, linesStep, passwordStep, type SetupTarget, takeInTurn } from './steps';
import type { CreationResult, CreationStage, NetworkConfigRequest, NetworkData } from './types';

/**
 * Makes the devices that were found a network, and stores its record. Called again after a failure, it continues where it
 * stopped, even if the application was closed meanwhile and the devices were discovered again.
 */
export const createNewNetwork = async (
  kestroAddress: string,
  networkData: NetworkData,
  mainDevice: DeviceRecord,
  networkId: string,
  timeStamp: number,
  kestroSid: string,
  request: NetworkConfigRequest,
  onStage: (stage: CreationStage) => void = () => {},
): Promise<CreationResult> => {
  const { routeDevice, isNeedConfigNetwork, productTypeCountList } = networkData;
  const sid = networkData.kestroUserToken || kestroSid;
  const target: SetupTarget = { host: kestroAddress, sid, networkData, mainDevice, networkId, timeStamp, request };
  const router =
    routeDevice && isKumaKov(routeDevice.productClass, routeDevice.softwareVersion) ? routeDevice : undefined;
  const checkIntfConflict: IntfConflictCheck = {};

  onStage('password');
  let result = await begin(target);
  if (result.code !== 0) return { ...result, checkIntfConflict };
  if (router) await renewRouter(router, request.networkMgrPwd);

  result = await takeInTurn([passwordStep(target)]);
  if (result.code === 0 && isNeedConfigNetwork && request.isNeedConfigNet) {
    onStage('lines');
    result = await takeInTurn([linesStep(target, checkIntfConflict)]);
  }
  if (result.code !== 0) return { ...result, checkIntfConflict };
  onStage('join');
  result = await takeInTurn([groupStep(target)]);
  if (result.code === 0 && router) {
    // The new lines may have ended the router's session.
    await renewRouter(router, request.networkMgrPwd);
    result = await takeInTurn(routerSteps(router, target));
  }
  if (result.code !== 0) return { ...result, checkIntfConflict };
  result = await setZone(target);
  if (result.code !== 0) return { ...result, checkIntfConflict };

  result = await takeInTurn([identityStep(target)]);
  if (result.code === 0 || result.isUnanswered) {
    // The record is stored now, because the screen may close or the phone may lose its Wi-Fi.
    const { networkName, networkMgrPwd, placeDue } = request;
    const project = {
      networkId,
      networkName,
      networkMgrPwd,
      mainDevice,
      networkData,
      kestroSid: target.sid,
      timeStamp,
    };
    await createNewNetworkProject({ ...project, placeDue });
  }
  if (result.code !== 0) return { ...result, checkIntfConflict };
  await forgetBegun(mainDevice.serialNumber);

  if (getProductTypeInfo(productTypeCountList, 'PEQ').totalCount > 0)
    await kestroPeqClearPortal(kestroAddress, target.sid);
  return { ...done, checkIntfConflict };
};
