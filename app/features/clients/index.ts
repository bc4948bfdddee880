export { AclClientRow } from './access/AclClientRow';
export {
  type AclStaInfo,
  addUsage,
  type GuardInfo,
  getAclStaInfoList,
  readGuarded,
  updateGuardInfo,
} from './access/aclClients';
export { deleteAccessCtrlByMac, endAclOneKey, setAclOneKeyAllow, setAclOneKeyBlokenNet } from './access/aclDocument';
export { isNowAcl } from './access/aclRules';
export { useAclClients } from './access/useAclClients';
export { useOpenRules } from './access/useOpenRules';
export {
  addStaToBlackList,
  getDeviceIsBlack,
  removeBlack,
  removeDeviceFromBlack,
  setBlocked,
} from './terminals/blackList';
export { ClientRow, MakerTile } from './terminals/ClientRow';
export { connectionOf, isWireless, signalOf } from './terminals/display';
export { getStaInfoList, type StaInfo } from './terminals/getStaInfoList';
export { LinkStrip } from './terminals/LinkStrip';
export { logoFactory } from './terminals/logoFactory';
export { useClients, useFilters, useIsOwn } from './terminals/reads';
export { checkClientName, renameClient } from './terminals/renameClient';
export { getWeakSignalValue, isCurWifi, toNewMac } from './terminals/staFacts';
export {
  entryOf,
  filterFor,
  getAllWirelessStaFilter,
  type MacEntry,
  readNetworkFilter,
  sameMac,
  setAllWirelessStaFilter,
} from './terminals/staFilter';
