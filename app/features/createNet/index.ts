export { type Way, WayTabs } from './addDevice/WayTabs';
export {
  type AddDeviceHistoryItem,
  clearAddDeviceHistoryList,
  getAddDeviceHistoryList,
  pushAddDeviceHistoryList,
} from './domain/addDeviceHistory';
export { forgetBegun, readBegun } from './domain/begun';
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
  syncNewNetworkToNimbo,
} from './domain/newProject';
export { perpareCreateNetData } from './domain/perpareCreateNetData';
export { accessOf, type FirstWifi, type WifiOutcome } from './domain/setFirstWifi';
export { reasonOfStep, renewSession } from './domain/steps';
export { takeOverOldNetwork } from './domain/takeOverOldNetwork';
export { tazLogin, tazWebConfig } from './domain/tazSwitch';
export type * from './domain/types';
export type { Created, Discovered, Discovery, NetworkOfWifi, WifiStart } from './routes';
export { CreationPage } from './wizard/CreationPage';
export { DiscoveryPage, hostOf } from './wizard/DiscoveryPage';
export { FirstWifiPage } from './wizard/FirstWifiPage';
export { deviceEchoes, deviceIsNear, kindOfWifi } from './wizard/findDevice';
export { JoinPage } from './wizard/JoinPage';
export { isMetered, isStuck, record as recordJoining } from './wizard/joining';
export { learnAccount } from './wizard/learnAccount';
export type { Speeds } from './wizard/measureSpeed';
export { Preparation } from './wizard/Preparation';
export { ResultPage } from './wizard/ResultPage';
