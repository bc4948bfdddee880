/*
 * Checks a client's new name and writes it to the cloud, along with a test of whether the cloud
 * already lists it. The check returns the text to show, or an empty string if the name will do;
 * `renameClient` doesn't run it.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { sameMac } from '#/core/helpers/mac';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { editStaName, getOfflineStaOui } from '#/services/cloud/deviceClients';
import { callInTenant } from '#/services/cloud/tenants';

const NAME_LENGTH = 24;

export const checkClientName = (name: string) => {
  if (!name) return I18n.t('netInfo.inputTerminalName');
  // 24 letters pass, 25 don't.
  return name.length > NAME_LENGTH ? I18n.t('netInfo.terminalNameRegex') : '';
};

export const renameClient = async (network: NetworkRecord, mac: string, alias: string) => {
  // The request doesn't name the network, so the cloud can't check what the user may do.
  await demandWriting(network);
  const isNamed = async () => {
    const { list = [] } = await ensureSuccess(callInTenant(network, () => getOfflineStaOui([mac])));
    // A missing alias equals an empty one, so clearing a name can be confirmed, too.
    return list.some((client) => sameMac(client.mac, mac) && (client.alias ?? '') === alias);
  };
  try {
    await makeChange(() => ensureSuccess(callInTenant(network, () => editStaName(mac, alias))), isNamed);
  } finally {
    // The cached list holds the old name.
    store.dispatch(appActions.clearCloudStaList());
  }
};
