import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { kestroSetKestroPassword } from '#/model/onSite/adminPassword';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand, route } from '#/services/cloud/cloudCall';
import { inGroup } from './inGroup';

const setNetworkPasswordByNimbo = async (network: NetworkRecord, password: string) => {
  // Should the answer be lost, the devices may have it all the same.
  await keepOnRecord(network, { triedPassword: password }, true);
  await inGroup(network, (groupId) =>
    demand({
      method: 'PUT',
      route: route`/service/api/ovra/conf/group/${groupId}/password?&access_token=`,
      data: { password },
      timeout: 5000,
    }),
  );
  // The session was opened with the old password.
  await keepOnRecord(network, { kestroPassword: password, triedPassword: undefined, kestroUserToken: '' }, true);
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
