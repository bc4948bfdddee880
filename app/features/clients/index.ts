export { AclClientRow } from './access/AclClientRow';
export { useAclClients } from './access/useAclClients';
export { useOpenRules } from './access/useOpenRules';
export { addStaToBlackList, getDeviceIsBlack, removeBlack, removeDeviceFromBlack } from './terminals/blackList';
export { ClientRow, MakerTile } from './terminals/ClientRow';
export { getStaInfoList, type StaInfo, type StaListResult } from './terminals/getStaInfoList';
export { logoFactory } from './terminals/logoFactory';
export { useClients } from './terminals/reads';
export { getWeakSignalValue, isCurWifi, toNewMac } from './terminals/staFacts';
export {
  getAllWirelessStaFilter,
  type MacEntry,
  type StaFilter,
  type StaFilterChange,
  type StaFilters,
  setAllWirelessStaFilter,
} from './terminals/staFilter';
