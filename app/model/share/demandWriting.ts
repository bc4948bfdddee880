import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isSurelyReadOnly } from './isShared';

/**
 * Goes before commands that the cloud relays to a device, or that go through a tunnel: reading ones go the same way, and
 * so nobody there asks who may only look. Likewise before calls that don't name the network. Fails with the text to show.
 */
export const demandWriting = async (network: NetworkRecord): Promise<void> => {
  if (await isSurelyReadOnly(network)) throw new Error(I18n.t('common.noPrermission'));
};
