import { isKumaKov } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getProductTypeInfo } from '#/model/topology/typeCounts';
import type { IntfConflictCheck } from '#/model/wan/WanConfig';
import { kestroPeqClearPortal } from '#/services/device/enrolment';
import { createNewNetworkProject } from './newProject';
import { renewRouterSession, routerSteps } from './newRouter';
import { setZone } from './setZone';
import {
  beginCreation,
  done,
  groupStep,
  identityStep,
  linesStep,
  passwordStep,
  runCreationSteps,
  type SetupTarget,
} from './steps';
import type { CreationResult, CreationStage, NetworkConfigRequest, NetworkData, StepOutcome } from './types';
import { deleteUnfinishedProject } from './unfinishedProjects';

/**
 * Gives new devices their password, their Internet lines and their place in the network. Returns the first failure, or
 * `done`. `lineConflicts` collects what has to be checked about the lines afterwards. `onStage` is called as each stage
 * begins.
 */
const configureDevices = async (
  target: SetupTarget,
  router: DeviceRecord | undefined,
  lineConflicts: IntfConflictCheck,
  onStage: (stage: CreationStage) => void,
): Promise<StepOutcome> => {
  const { networkData, request } = target;
  onStage('password');
  let result = await beginCreation(target);
  if (result.code !== 0) return result;
  if (router) await renewRouterSession(router, request.networkMgrPwd);
  result = await runCreationSteps([passwordStep(target)]);
  if (result.code !== 0) return result;

  if (networkData.isNeedConfigNetwork && request.isNeedConfigNet) {
    onStage('lines');
    result = await runCreationSteps([linesStep(target, lineConflicts)]);
    if (result.code !== 0) return result;
  }

  onStage('join');
  result = await runCreationSteps([groupStep(target)]);
  if (result.code !== 0) return result;
  if (router) {
    // The new lines may have ended the router's session.
    await renewRouterSession(router, request.networkMgrPwd);
    result = await runCreationSteps(routerSteps(router, target));
    if (result.code !== 0) return result;
  }
  return setZone(target);
};

/**
 * Configures the devices that were found as a new network, and stores its record on the phone. Called again after a
 * failure, it continues where it stopped, even if the application was closed meanwhile and the devices were discovered
 * again. `onStage` is called as each stage begins.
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
  const { routeDevice, productTypeCountList } = networkData;
  const sid = networkData.kestroUserToken || kestroSid;
  const target: SetupTarget = { host: kestroAddress, sid, networkData, mainDevice, networkId, timeStamp, request };
  const router =
    routeDevice && isKumaKov(routeDevice.productClass, routeDevice.softwareVersion) ? routeDevice : undefined;
  const checkIntfConflict: IntfConflictCheck = {};

  let result = await configureDevices(target, router, checkIntfConflict, onStage);
  if (result.code !== 0) return { ...result, checkIntfConflict };

  result = await runCreationSteps([identityStep(target)]);
  const mayBeNetwork = result.code === 0 || result.isUnanswered;
  if (mayBeNetwork) {
    // The record is stored now, because the screen may close or the phone may lose its Wi-Fi.
    const { networkName, networkMgrPwd, placeDue } = request;
    await createNewNetworkProject({
      networkId,
      networkName,
      networkMgrPwd,
      mainDevice,
      networkData,
      kestroSid: target.sid,
      timeStamp,
      placeDue,
    });
  }
  if (result.code !== 0) return { ...result, checkIntfConflict };
  await deleteUnfinishedProject(mainDevice.serialNumber);

  // Until its first set-up ends, a home router leads every client to its portal.
  const hasHomeRouter = getProductTypeInfo(productTypeCountList, 'PEQ').totalCount > 0;
  if (hasHomeRouter) await kestroPeqClearPortal(kestroAddress, target.sid);
  return { ...done, checkIntfConflict };
};
