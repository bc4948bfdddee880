import { ensureSuccess, unlessRefused } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { inGroup } from '#/model/settings/inGroup';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';

/** A request about a network, which gets its id in the cloud. */
type GroupRequest<R> = (groupId: number) => Promise<R>;

/** Makes a request about a network, in its tenant. Returns the answer. Throws as `ensureSuccess` does. */
export const atCloud = <R>(network: NetworkRecord, request: GroupRequest<R>): Promise<R> =>
  inGroup(network, (groupId) => ensureSuccess(request(groupId)));

/** Like `atCloud`, for what not every gateway supports: returns an empty record if the cloud refuses. */
export const atCloudIfSupported = async <R>(
  network: NetworkRecord,
  request: GroupRequest<CloudResult<R>>,
): Promise<Partial<CloudResult<R>>> => (await unlessRefused(() => atCloud(network, request))) ?? {};

/**
 * Changes something of a network through the cloud. Throws if the user may only look. `isDone` reads whether all that
 * was sent is there. It is called if no answer comes, and after a refusal, since an earlier press may have made the
 * change. Use `writeAndVerify` around `atCloud` if you need the answer itself.
 */
export const changeAtCloud = async (
  network: NetworkRecord,
  request: GroupRequest<unknown>,
  isDone?: () => Promise<boolean>,
): Promise<void> => {
  await demandWriting(network);
  await makeChange(() => atCloud(network, request), isDone);
};
