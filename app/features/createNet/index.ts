export {
  type AddDeviceHistoryItem,
  clearAddDeviceHistoryList,
  getAddDeviceHistoryList,
  pushAddDeviceHistoryList,
} from './domain/addDeviceHistory';
export { checkNewNetwork, type NewNetworkCheck } from './domain/checkNewNetwork';
export { checkProjectConfigValid } from './domain/checkProjectConfigValid';
export { createNewNetwork } from './domain/createNewNetwork';
export { type FindDevErrorAdvice, getFindDevErrorAdvice } from './domain/getFindDevErrorAdvice';
export {
  checkDeviceOnline,
  createNewHomeNetwork,
  createNewHomeNetworkProject,
  type HomeConfigRequest,
  setHomeSceneToNimbo,
} from './domain/homeCreation';
export { type HomeCreateProgress, type HomeDiscoveryResult, perpareCreateHomeNetData } from './domain/homeDiscovery';
export {
  cloudSetPersistentconnect,
  createNewNetworkProject,
  doStatistics,
  type NetworkSyncResult,
  type NewProject,
  syncNewNetworkToNimbo,
} from './domain/newProject';
export { findIntfConflicts } from './domain/newRouter';
export { perpareCreateNetData } from './domain/perpareCreateNetData';
export { type FirstWifi, isWifiSet, setFirstWifi, type WifiOutcome } from './domain/setFirstWifi';
export { tazLogin, tazWebConfig } from './domain/tazSwitch';
export type * from './domain/types';
