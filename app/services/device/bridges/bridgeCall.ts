import { RequestError } from '#/services/RequestError';
import type { Host, Sid } from '../deviceCommand';

/** Whom a call is for: a bridge's serial number, or null for the one that is reached. */
export type BridgeSn = string | null;

/** Nobody answered: what was asked may have been done all the same. */
export const isSilent = (error: unknown) => error instanceof RequestError && /timeout|offline/.test(error.kind);

const fallback = (error: unknown) =>
  isSilent(error) ? 'common.noAccess' : 'utils.operationCannotPerformedTemporarily';

/** A call to a bridge by way of another, which may lie some links further on: it is given more time than other devices. */
export const toBridge = (host: Host, sid: Sid, sn: BridgeSn, longWait = false, timeout = 15000) => ({
  host,
  sid,
  data: sn ? { sn: [sn] } : undefined,
  timeout: longWait ? 30000 : timeout,
  fallback,
});

/** For calls whose result tells of a failure: -1000 when nobody answered, -1001 for any other that is no refusal. */
export const unanswered = (error: unknown) => ({ code: isSilent(error) ? -1000 : -1001 });
