export { type Way, WayTabs } from './addDevice/WayTabs';
export {
  type AddDeviceHistoryItem,
  clearAddDeviceHistoryList,
  getAddDeviceHistoryList,
  pushAddDeviceHistoryList,
} from './domain/addDeviceHistory';
export { forgetBegun, readBegun } from './domain/begun';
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
export { accessOf, type FirstWifi, isWifiSet, setFirstWifi, type WifiOutcome } from './domain/setFirstWifi';
export { reasonOfStep, renewSession } from './domain/steps';
export { takeOverOldNetwork } from './domain/takeOverOldNetwork';
export { tazLogin, tazWebConfig } from './domain/tazSwitch';
export type * from './domain/types';
export type { Created, Discovered, Discovery, NetworkOfWifi, WifiStart } from './routes';
export { CreationPage, type CreationWay } from './wizard/CreationPage';
export { DiscoveryPage, hostOf } from './wizard/DiscoveryPage';
export { FirstWifiPage } from './wizard/FirstWifiPage';
export { deviceEchoes, deviceIsNear, kindOfWifi } from './wizard/findDevice';
export { JoinPage } from './wizard/JoinPage';
export { isMetered, isStuck, record as recordJoining } from './wizard/joining';
export { learnAccount } from './wizard/learnAccount';
export type { Speeds } from './wizard/measureSpeed';
export { Preparation } from './wizard/Preparation';
export { ResultPage } from './wizard/ResultPage';
export { useSpeedTest } from './wizard/useSpeedTest';
