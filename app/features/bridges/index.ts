export type { BridgeTarget as BridgePlace } from './access/BridgeAccess';
export { accessOf, atBridge } from './access/bridgeSession';
export { useBridge } from './access/useBridge';
export { writeOverLink } from './device/writeOverLink';
export { BridgeScanner } from './network/BridgeScanner';
