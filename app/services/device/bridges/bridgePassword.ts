import { deviceCommand, type Host, type Sid } from '../deviceCommand';
import { encipherDevicePassword } from '../login';
import { stamp } from '../stamp';
import { type BridgeSn, toBridge, unanswered } from './bridgeCall';

const module = { module: 'kestro_password', path: 'quickset', async: 'true', log: false } as const;

type StoredPassword = { networkId: string; groupId: string; type: string; password: string };

/** The administrator's password as the bridge keeps it, enciphered. Never fails: `code` is 0 or `msg` says why. */
export const nbGetWebPassword = deviceCommand((weburl: Host, sid: Sid, longWait?: boolean) => ({
  ...toBridge(weburl, sid, null, longWait, 8000),
  ...module,
  method: 'acConfig.get',
  form: 'record',
  result: (data: StoredPassword) => data,
  failure: unanswered,
}));

/**
 * A new administrator's password for all bridges of the network `lnid`; without that, for the bridge that is reached.
 */
export const nbSetWebPassword = deviceCommand(
  (
    weburl: Host,
    sid: Sid,
    longWait: boolean | undefined,
    { lnid, lgid, newPassword }: { lnid?: string; lgid?: string; newPassword: string },
    sn: BridgeSn = null,
  ) => ({
    ...toBridge(weburl, sid, sn, longWait),
    ...module,
    method: 'acConfig.set',
    data: {
      ...stamp({ networkId: lnid || '0', groupId: lgid || '0' }),
      ...{ type: 'enc', password: encipherDevicePassword(newPassword), sn: sn ? [sn] : [] },
    },
    form: 'guarded',
    expired: false,
    result: () => true as const,
  }),
);
