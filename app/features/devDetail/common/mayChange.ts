import { refuse } from '#/components/overlay/refuse';
import { I18n } from '#/core/text/I18n';
import { mayOnlyLook } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Before something is changed through the cloud. Who may not is told so. */
export const mayChange = async (network: NetworkRecord): Promise<boolean> =>
  !(await mayOnlyLook(network)) || refuse(I18n.t('common.noPrermission'));
