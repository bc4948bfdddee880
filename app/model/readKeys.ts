import type { NetworkRecord } from './store/NetworkRecord';

// Every read has a key. What changes the same thing renews the reads with that key: `useWrite(work, wifiKey(network))`.
// These are the keys that several areas use; the others stand beside their reads.

/**
 * Makes the key for a kind of read of a network. `details` tells such reads apart; a key without it matches all of
 * them.
 */
export const keyOfNetwork =
  (kind: string) =>
  ({ lnid }: Pick<NetworkRecord, 'lnid'>, ...details: string[]) => [kind, lnid, ...details];

export const keyOfDevice =
  (kind: string) =>
  ({ serialNumber }: { serialNumber: string }, ...details: string[]) => [kind, serialNumber, ...details];

/** The network's page: its devices and their state. */
export const networkKey = keyOfNetwork('network');
export const wifiKey = keyOfNetwork('wifi');
export const clientsKey = keyOfNetwork('clients');
/** Which clients are kept off the Wi-Fi. */
export const staFilterKey = keyOfNetwork('staFilter');
/** When clients may go online. */
export const aclKey = keyOfNetwork('acl');
/** Devices near the network that don't work in it. */
export const nearbyKey = keyOfNetwork('nearbyDevices');
export const ipRangesKey = keyOfNetwork('ipRanges');
export const sceneSetUpKey = keyOfNetwork('scene');
export const iptvKey = keyOfNetwork('iptv');
export const remoteAccessKey = keyOfNetwork('remoteAccess');
/** What a network's switches protect it from. */
export const switchGuardsKey = keyOfNetwork('switchGuards');
export const switchVlansKey = keyOfDevice('switchVlans');
