import { RequestError } from '#/services/RequestError';
import type { Host, ModuleFields, Sid } from '../deviceCommand';

/** The bridge that a call is for: its serial number, or null for the bridge that gets the call. */
export type BridgeSn = string | null;

/** Whether no answer came. The request may have been carried out all the same. */
export const isSilent = (error: unknown) => error instanceof RequestError && /timeout|offline/.test(error.kind);

const fallbackText = (error: unknown) =>
  isSilent(error) ? 'common.noAccess' : 'utils.operationCannotPerformedTemporarily';

/**
 * The fields of a call to a bridge. It gets more time than other devices, as the call may pass through several links.
 */
export const toBridge = (host: Host, sid: Sid, sn: BridgeSn, longWait = false, timeout = 15000) => ({
  host,
  sid,
  data: sn ? ({ sn: [sn] } satisfies ModuleFields) : undefined,
  timeout: longWait ? 30000 : timeout,
  fallback: fallbackText,
});

/** For `failure`: `code` is -1000 if no answer came, -1001 for any other failure that isn't a refusal. */
export const toFailureCode = (error: unknown) => ({ code: isSilent(error) ? -1000 : -1001 });
