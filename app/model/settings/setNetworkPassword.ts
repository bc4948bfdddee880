import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { demand, route } from '#/services/cloud/cloudCall';
import { kestroSetKestroPassword } from '#/services/device/adminPassword';
import { cloudGroup } from './cloudGroup';

const setNetworkPasswordByNimbo = async (network: NetworkRecord, password: string) => {
  await demand({
    method: 'PUT',
    route: route`/service/api/ovra/conf/group/${cloudGroup(network)}/password?&access_token=`,
    data: { password },
    timeout: 5000,
  });
  network.kestroPassword = password;
  // The session was opened with the old one.
  network.kestroUserToken = '';
  await networkStore.updateNetwork(network);
  overlays.show({
    kind: 'alert',
    title: I18n.t('kestroPassword.success'),
    message: I18n.t('kestroPassword.tips'),
    buttons: [{ text: I18n.t('common.confirm') }],
  });
};

/** Gives all devices of the network a new administrator password. Fails with the text to show. */
export const setNetworkPassword = async (
  network: NetworkRecord,
  oldPassword: string,
  newPassword: string,
  remote = true,
): Promise<void> => {
  if (remote) await setNetworkPasswordByNimbo(network, newPassword);
  else await kestroSetKestroPassword(network, { oldPassword, newPassword }, true);
};
