import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Returns the address and session of the bridge that gives access to a bridge project, if there is one. */
export const bridgeOf = ({ isBridgeProject, deviceInfo: { weburl, kestroSid } = {} }: NetworkRecord) =>
  isBridgeProject && weburl && kestroSid ? ([weburl, kestroSid] as const) : undefined;
