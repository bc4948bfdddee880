import { I18n } from '#/core/text/I18n';
import { type CloudRequest, type CloudResult, cloudCall } from '#/services/cloud/cloudCall';

/** What the receiver may do with the network. */
export const READ_ONLY = 1;
export const READ_AND_WRITE = 3;

type Share = CloudResult<{ shareCode: string; status: 'ERROR' }>;

const lastDay = () => new Date(2038, 0, 12).getTime();

const share = cloudCall(
  (groupId: number, expiredAt: number, operation: number, aliasName: string): CloudRequest<{ shareCode: string }> => ({
    method: 'POST',
    route: '/service/api/network/cooperate/share?access_token=',
    data: { groupId, expiredAt, operation, aliasName },
    timeout: 8000,
  }),
);

/** Offers a network to whoever gets the share code. A network that the cloud does not have yet can't be shared. */
export const shareNetToOthers = async (
  groupId: number | undefined,
  expiredAt?: number | null,
  operation = READ_AND_WRITE,
  aliasName = '',
): Promise<Share> =>
  typeof groupId === 'number'
    ? share(groupId, expiredAt ?? lastDay(), operation, aliasName)
    : { success: false, status: 'ERROR', msg: I18n.t('sync.noSync') };
