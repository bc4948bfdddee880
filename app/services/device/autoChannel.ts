import { deviceCommand, type Host, type Sid } from './deviceCommand';

/** `sn`: the access points; all when empty. `randNum`: a number as text. */
type ChannelRequest = { sn: string[]; randNum: string };

/** Has the access points choose new channels. */
export const kestroTunnelFastAutoChannel = deviceCommand(
  (host: Host, sid: Sid, request: ChannelRequest, slow?: boolean) => ({
    host,
    sid,
    slow,
    method: 'devSta.set',
    module: 'fastAutoChan',
    data: request,
    form: 'plain',
  }),
);

export const kestroFastAutoChannel = (sid: Sid, request: ChannelRequest, slow?: boolean) =>
  kestroTunnelFastAutoChannel(undefined, sid, request, slow);
