import type { NetworkRecord } from './store/NetworkRecord';

// What is read has one key, and whoever changes it renews the reads by it: `useWrite(work, wifiKey(network))`. Here are the
// keys that several areas use; the others stand beside their reads.

/** The key of what is read of a network. More parts tell its reads apart; without them all are meant. */
export const keyOfNetwork =
  (what: string) =>
  ({ lnid }: Pick<NetworkRecord, 'lnid'>, ...more: string[]) => [what, lnid, ...more];

export const keyOfDevice =
  (what: string) =>
  ({ serialNumber }: { serialNumber: string }, ...more: string[]) => [what, serialNumber, ...more];

/** The network's page: its devices and what they say. */
export const networkKey = keyOfNetwork('network');
export const wifiKey = keyOfNetwork('wifi');
export const clientsKey = keyOfNetwork('clients');
/** Who is kept off the Wi-Fi. */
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
