import { deviceCommand, type Host, type Sid } from '../deviceCommand';
import { encipherDevicePassword } from '../login';
import { type Stamps, stamp } from '../stamp';
import { type BridgeSn, toBridge } from './bridgeCall';

export const passwordRow = { module: 'kestro_password', path: 'quickset', async: 'true', log: false } as const;

type NewPassword = Stamps & { networkId: string; groupId: string } & { type: 'enc'; password: string; sn: string[] };

/**
 * Sets the administrator's password of all wireless bridges of the network `lnid`. Without `lnid`, sets only that of
 * the bridge that gets the call. With `sn`, sets only that of the bridge with this serial number.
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
    ...passwordRow,
    method: 'acConfig.set',
    data: {
      ...stamp({ networkId: lnid || '0', groupId: lgid || '0' }),
      type: 'enc',
      password: encipherDevicePassword(newPassword),
      sn: sn ? [sn] : [],
    } satisfies NewPassword,
    form: 'guarded',
    expired: false,
    result: () => true as const,
  }),
);
