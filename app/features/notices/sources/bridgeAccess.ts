import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * Returns the address and session of the bridge that gives access to a bridge project. Undefined for other networks, or if there
 * is no such bridge now.
 */
export const bridgeOf = ({ isBridgeProject, deviceInfo: { weburl, kestroSid } = {} }: NetworkRecord) =>
  isBridgeProject && weburl && kestroSid ? ([weburl, kestroSid] as const) : undefined;
