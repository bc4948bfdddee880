import { I18n } from '#/core/text/I18n';

/** The network's group in the cloud. Fails for a network that the cloud does not have yet. */
export const cloudGroup = ({ nimboGroupId }: { nimboGroupId?: number }): number => {
  if (!nimboGroupId) throw new Error(I18n.t('sync.noSync'));
  return nimboGroupId;
};
