import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isSurelyReadOnly } from './isShared';

/**
 * Throws if the user may only look. To be called before changes that the cloud relays to a device, or that go through a
 * tunnel: the cloud doesn't check them, because reads go the same way. Likewise before calls that don't name the
 * network.
 */
export const demandWriting = async (network: NetworkRecord): Promise<void> => {
  if (await isSurelyReadOnly(network)) throw new Error(I18n.t('common.noPrermission'));
};
