import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { changeAndKeepPassword, kestroSetKestroPassword } from '#/model/onSite/adminPassword';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { withAcceptedPassword } from '#/model/onSite/knownPasswords';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand, route } from '#/services/cloud/cloudCall';

/** Gives all devices of the network a new password through the cloud, and tells the user that this takes a while. */
const setNetworkPasswordByNimbo = async (network: NetworkRecord, password: string) => {
  await demandWriting(network);
  const send = () =>
    atCloud(network, (groupId) =>
      demand({
        method: 'PUT',
        route: route`/service/api/ovra/conf/group/${groupId}/password?&access_token=`,
        data: { password },
        timeout: 5000,
      }),
    );
  // The password can't be read back from the cloud. If no answer comes, it is sent again, which does no harm.
  await changeAndKeepPassword(network, password, true, () => retryUntilAnswered(send));
  // The session was opened with the old password.
  await keepOnRecord(network, { kestroUserToken: '', ...withAcceptedPassword(network, password) }, true);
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
