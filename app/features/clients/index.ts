export { AclClientRow } from './access/AclClientRow';
export { useAclClients } from './access/useAclClients';
export { useOpenRules } from './access/useOpenRules';
export { ClientPicture } from './terminals/ClientPicture';
export { ClientRow, MakerTile } from './terminals/ClientRow';
export { connectionOf, isWireless, signalOf } from './terminals/display';
export { LinkStrip } from './terminals/LinkStrip';
export { logoFactory } from './terminals/logoFactory';
export { askForClients, useClients, useFilters, useIsOwn } from './terminals/reads';
