import { deviceCommand, type Host, type Sid } from '../deviceCommand';
import { toBridge, toFailureCode } from './bridgeCall';
import { passwordRow } from './bridgePassword';

// Nobody uses this today.

type StoredPassword = { networkId: string; groupId: string; type: string; password: string };

/** The administrator's password as the bridge keeps it, enciphered. Never throws: `code` is 0 or `msg` says why not. */
export const nbGetWebPassword = deviceCommand((weburl: Host, sid: Sid, longWait?: boolean) => ({
  ...toBridge(weburl, sid, null, longWait, 8000),
  ...passwordRow,
  method: 'acConfig.get',
  form: 'record',
  result: (data: StoredPassword) => data,
  failure: toFailureCode,
}));
