import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';
import { isReadOnly, isShared } from './isShared';

/**
 * Goes before commands that the cloud relays to a device, or that go through a tunnel: reading ones go the same way, and
 * so nobody there asks who may only look. Likewise before calls that don't name the network. Fails with the text to show.
 */
export const demandWriting = async (network: NetworkRecord): Promise<void> => {
  if (isShared(network) && (await withTenant(network, () => isReadOnly(network))))
    throw new Error(I18n.t('common.noPrermission'));
};
