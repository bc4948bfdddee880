import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The bridge through which a bridge project is reached; undefined for any other, and while it isn't. */
export const bridgeOf = ({ isBridgeProject, deviceInfo: { weburl, kestroSid } = {} }: NetworkRecord) =>
  isBridgeProject && weburl && kestroSid ? ([weburl, kestroSid] as const) : undefined;
