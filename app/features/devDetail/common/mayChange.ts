import { refuse } from '#/components/network/refuse';
import { I18n } from '#/core/text/I18n';
import { isReadOnly, isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';

/** Whether somebody else's network is shared for looking only. Where that can't be read, the cloud itself refuses. */
export const mayOnlyLook = async (network: NetworkRecord): Promise<boolean> =>
  isShared(network) && withTenant(network, () => isReadOnly(network)).catch(() => false);

/** Before something is changed through the cloud. Who may not is told so. */
export const mayChange = async (network: NetworkRecord): Promise<boolean> =>
  !(await mayOnlyLook(network)) || refuse(I18n.t('common.noPrermission'));
