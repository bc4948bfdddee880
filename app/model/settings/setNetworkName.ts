import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setRenameMsg } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { send } from '#/services/cloud/cloudCall';
import { cloudGroup } from './cloudGroup';

/** Renames the network, which only the cloud can do. Fails with the text to show. */
export const setNetworkName = async (
  network: NetworkRecord,
  name: string,
  remote = true,
  save = true,
): Promise<true> => {
  if (name === network.networkName) return true;
  if (!remote) throw new Error(I18n.t('sync.noSync'));
  const data = { groupId: cloudGroup(network), name };
  const { code, msg } = await send({ via: 'direct', method: 'POST', route: Urls.nimboPath.configNetwork, data }).catch(
    () => {
      throw new Error(I18n.t('common.noAccess'));
    },
  );
  if (code !== 0) throw new Error(msg);
  network.networkName = name;
  network.cloudResetName = '';
  setRenameMsg(network);
  if (save) await networkStore.updateNetwork(network);
  return true;
};
