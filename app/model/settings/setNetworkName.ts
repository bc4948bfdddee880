import { Refused } from '#/core/changes/ensureSuccess';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setRenameMsg } from '#/model/store/names';
import { demand } from '#/services/cloud/cloudCall';

/** The cloud ids of networks whose last new name got no answer: the cloud may have it. */
const unansweredIds = new Set<number>();

/** Whether the cloud may have another name than the phone. */
export const isNameUnsure = ({ nimboGroupId = 0 }: NetworkRecord): boolean => unansweredIds.has(nimboGroupId);

/**
 * Sends the network's new name to the cloud, again if no answer comes. Until the cloud has answered, `unansweredIds`
 * has the network.
 */
const sendName = async (network: NetworkRecord, name: string) => {
  const { nimboGroupId = 0 } = network;
  const send = () =>
    atCloud(network, (groupId) =>
      demand({ via: 'direct', method: 'POST', route: Urls.nimboPath.configNetwork, data: { groupId, name } }),
    );
  unansweredIds.add(nimboGroupId);
  try {
    // Sent once more, the same name does no harm.
    await retryUntilAnswered(send);
  } catch (error) {
    if (error instanceof Refused) unansweredIds.delete(nimboGroupId);
    throw error;
  }
  unansweredIds.delete(nimboGroupId);
};

/**
 * Renames the network. Only the cloud can do that, so it throws unless the phone reaches the network through the cloud
 * (`remote`). Its errors have the text to show. `save`: also saves the network's record on the phone.
 */
export const setNetworkName = async (
  network: NetworkRecord,
  name: string,
  remote = true,
  save = true,
): Promise<true> => {
  if (name === network.networkName && !isNameUnsure(network)) return true;
  if (!remote) throw new Error(I18n.t('sync.noSync'));
  await demandWriting(network);
  await sendName(network, name);
  network.networkName = name;
  network.cloudResetName = '';
  // Clears the message that the cloud has renamed the network.
  setRenameMsg(network);
  const { networkName, cloudResetName, syncErrorMsg, syncMsg } = network;
  await keepOnRecord(network, { networkName, cloudResetName, syncErrorMsg, syncMsg }, save);
  return true;
};
