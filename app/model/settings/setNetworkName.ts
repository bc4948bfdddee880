import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setRenameMsg } from '#/model/store/names';
import { send } from '#/services/cloud/cloudCall';
import { inGroup } from './inGroup';

/** Networks whose last new name got no answer: the cloud may have taken it. */
const unsure = new Set<number>();

const rename = async (groupId: number, name: string) => {
  unsure.add(groupId);
  const data = { groupId, name };
  const { code, msg } = await send({ via: 'direct', method: 'POST', route: Urls.nimboPath.configNetwork, data }).catch(
    (error) => {
      throw error.kind === 'session' ? error : new Error(I18n.t('common.noAccess'));
    },
  );
  unsure.delete(groupId);
  if (code !== 0) throw new Error(msg);
};

/** Renames the network, which only the cloud can do. Fails with the text to show. */
export const setNetworkName = async (
  network: NetworkRecord,
  name: string,
  remote = true,
  save = true,
): Promise<true> => {
  if (name === network.networkName && !unsure.has(network.nimboGroupId ?? 0)) return true;
  if (!remote) throw new Error(I18n.t('sync.noSync'));
  await inGroup(network, (groupId) => rename(groupId, name));
  Object.assign(network, { networkName: name, cloudResetName: '' });
  setRenameMsg(network);
  const { networkName, cloudResetName, syncErrorMsg, syncMsg } = network;
  await keepOnRecord(network, { networkName, cloudResetName, syncErrorMsg, syncMsg }, save);
  return true;
};
