import { I18n } from '#/core/text/I18n';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudResult, demandList, failed, type GroupId } from '#/services/cloud/cloudCall';
import { getSmartSceneVlanInfo, type VlanPool } from '#/services/cloud/smartScene';
import { getSmartSceneSsidList, type SceneSsidConf } from '#/services/cloud/smartSceneNetworks';

type Ask<R> = (groupId: GroupId) => Promise<CloudResult<R>>;

/** What the cloud refuses, with its own code. */
export class Refused extends Error {
  constructor(
    message: string,
    readonly code = -1,
  ) {
    super(message || I18n.t('common.failed'));
  }
}

/** What the cloud says of the network. Fails with the cloud's message unless it agrees. */
export const demand = async <R>(network: NetworkRecord, ask: Ask<R>): Promise<CloudResult<R>> => {
  const reply = await inGroup(network, ask);
  if (!reply.success) throw new Refused(reply.msg, reply.code);
  return reply;
};

/** The same for what not every gateway has: a refusal says that there is nothing, silence says nothing. */
export const demandAnswer = async <R>(network: NetworkRecord, ask: Ask<R>): Promise<Partial<CloudResult<R>>> => {
  const reply = await inGroup(network, ask);
  if (reply.success) return reply;
  if (reply.code === undefined) throw new Refused(reply.msg);
  console.log('the cloud has nothing on it:', reply.msg);
  return {};
};

/** Changes something. It is no failure when the answer got lost, or it was done before: `isDone` looks after that. */
export const write = async (
  network: NetworkRecord,
  ask: Ask<object>,
  isDone: () => Promise<boolean> = async () => false,
): Promise<void> => {
  const reply = await inGroup(network, ask);
  if (!reply.success && !(await isDone().catch(() => false))) throw new Refused(reply.msg, reply.code);
};

/** The network's VLANs. `everyInterface`: with those that give out no addresses. */
export const readVlans = async (network: NetworkRecord, everyInterface = false): Promise<VlanPool[]> =>
  demandList((await demand(network, (groupId) => getSmartSceneVlanInfo(groupId, everyInterface))).data);

export const readSsids = async (network: NetworkRecord): Promise<SceneSsidConf[]> =>
  demandList((await demand(network, getSmartSceneSsidList)).data);

/** `code` 0: the cloud has taken the change, and tells the devices. */
export type Outcome = { code: number; msg: string };

/** Fails with the message of a change that wasn't taken. */
export const demandDone = <T extends Outcome>(outcome: T): T => {
  if (outcome.code !== 0) throw new Error(outcome.msg);
  return outcome;
};

/** `work` may give what to say after a success. */
export const outcomeOf = async (work: () => Promise<string | undefined>): Promise<Outcome> => {
  try {
    return { code: 0, msg: (await work()) ?? '' };
  } catch (error) {
    return { code: (error instanceof Refused && error.code) || -1, msg: failed(error).msg };
  }
};
