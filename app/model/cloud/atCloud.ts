import { ensureSuccess, unlessRefused } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { inGroup } from '#/model/settings/inGroup';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';

/** One request about a network, which the cloud knows by this number. */
type Ask<R> = (groupId: number) => Promise<R>;

/** Asks the cloud about a network, in its tenant. Gives the answer; fails as `ensureSuccess` does. */
export const atCloud = <R>(network: NetworkRecord, ask: Ask<R>): Promise<R> =>
  inGroup(network, (groupId) => ensureSuccess(ask(groupId)));

/** For what not every gateway has: a refusal says that there is nothing, silence says nothing. */
export const atCloudIfSupported = async <R>(
  network: NetworkRecord,
  ask: Ask<CloudResult<R>>,
): Promise<Partial<CloudResult<R>>> => (await unlessRefused(() => atCloud(network, ask))) ?? {};

/**
 * Changes something of a network there, unless the user may only look. `isDone` reads whether all that was sent is there now; it
 * is asked when no answer came, and after a refusal, since an earlier press may have done it. Who needs the answer itself takes
 * `writeAndVerify` around `atCloud`.
 */
export const changeAtCloud = async (
  network: NetworkRecord,
  ask: Ask<unknown>,
  isDone?: () => Promise<boolean>,
): Promise<void> => {
  await demandWriting(network);
  await makeChange(() => atCloud(network, ask), isDone);
};
