import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { type CloudNetwork, type CloudRequest, type CloudResult, cloudCall, failed } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';

const PROXY_TIMEOUT_MS = 8000;

/** Makes a request in the network's tenant. Between two requests of a job, other tenants get their turn. */
export const askInTenant = <R>(network: CloudNetwork, request: CloudRequest<R>): Promise<CloudResult<R>> => {
  const call = cloudCall((): CloudRequest<R> => ({ ...request, timeout: PROXY_TIMEOUT_MS }));
  return withTenant(network, () => ensureSuccess(call()));
};
export const readInTenant = <R>(network: CloudNetwork, route: string, mayLack?: string[]) =>
  askInTenant<R>(network, { method: 'GET', route, mayLack });

/** The cloud's texts for a refused password. */
const WRONG_PASSWORD = /密码错误|密码校验失败/;
export const isWrongPassword = (reason = ''): boolean => WRONG_PASSWORD.test(reason);

/** Ends a check or a resolution with the text to show. */
export class ConflictError extends Error {
  constructor(
    text: string,
    readonly wrongPassword = isWrongPassword(text),
    /** The switches that refused the password. */
    readonly failDevices = '',
    /** The devices that have not joined, if others have. */
    readonly left?: string[],
  ) {
    super(text);
  }
}

/** Returns the answer, or undefined if the cloud refuses with this code, which says that there is nothing. */
export const ignoreRefusal = <R>(code: number, answer: Promise<R>): Promise<R | undefined> =>
  answer.catch((error) => {
    if (error instanceof Refused && error.code === code) return undefined;
    throw error;
  });

/** `unfinished`: the text if the tries run out. */
type Pace = { tries: number; every: number; unfinished: string };

/**
 * Asks the cloud again and again until it has finished a job. Passes over one missing answer. Throws if the job isn't
 * finished in time, or if `stopFlag` is set; the job itself goes on. `unfinished`: the name of the text for a job that
 * takes too long.
 */
export const waitForJob = async (
  network: CloudNetwork,
  statusRoute: string,
  { unfinished, ...pace }: Pace,
  stopFlag?: StopFlag,
): Promise<void> => {
  let misses = 0;
  const isFinished = async () => {
    try {
      return !!(await readInTenant<{ finish: boolean }>(network, statusRoute)).finish;
    } catch (error) {
      if (error instanceof Refused || ++misses > 1) throw error;
      return false;
    }
  };
  if (!(await poll(isFinished, Boolean, { ...pace, stopFlag }))) throw new ConflictError(I18n.t(unfinished));
};

export const RESOLUTION_PACE: Pace = { tries: 12, every: 4000, unfinished: 'domain.flowUnderProcessing' };

type FailureResult = { status: 'ERROR'; msg: string; wrongPassword?: true; failDevices?: string; left?: string[] };

/** Returns the result of the work, or its failure as a result. */
export const catchFailure = async <T>(work: () => Promise<T>): Promise<T | FailureResult> => {
  try {
    return await work();
  } catch (error) {
    const { msg } = failed(error);
    const { wrongPassword, failDevices, left } = error instanceof ConflictError ? error : new ConflictError(msg);
    const passwordFields = wrongPassword && { wrongPassword, ...(failDevices && { failDevices }) };
    return { status: 'ERROR', msg, ...passwordFields, ...(left && { left }) };
  }
};
