import { useRef } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { userLogShare } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { shareNetToOthers } from '#/model/share/shareNetToOthers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** What the receiver may do, and who he is. */
type Choice = { mode: number; receiver: string };

/** The message that the receiver's application finds on the clipboard. */
export const invitationText = ({ networkName }: Pick<NetworkRecord, 'networkName'>, shareCode: string): string => {
  const { account, accountId, firstName, lastName } = store.getState().app.nimboAuth ?? {};
  const account1 = [firstName, lastName].filter(Boolean).join(' ') || account;
  return I18n.t(Constant.isIntlVersion() ? 'netShare.copyThisMessageEn' : 'netShare.copyThisMessage', {
    ...{ networkName, shareCode, accountId, account, account1 },
  });
};

/** Offers a network to whoever gets the code. */
export const makeShareCode = async (network: NetworkRecord, mode?: number, receiver?: string): Promise<string> => {
  const { shareCode } = await atCloud(network, (groupId) => shareNetToOthers(groupId, null, mode, receiver));
  if (!shareCode) throw new Error(I18n.t('common.unknownError'));
  const { networkShare } = userLogData;
  userLogShare(networkShare, networkShare.networkSharing, network.nimboGroupId, network.lnid);
  return shareCode;
};

/**
 * Makes the invitation for what is chosen once the user wants to pass it on, and then does so. Each choice has one,
 * however often it is passed on.
 */
export const useInvitation = (network: NetworkRecord) => {
  const made = useRef<Record<string, string>>({});
  return useWrite(
    async ({ mode, receiver }: Choice, passOn: (message: string) => void) => {
      const choice = `${mode} ${receiver}`;
      made.current[choice] ??= invitationText(network, await makeShareCode(network, mode, receiver));
      return { message: made.current[choice], passOn };
    },
    [],
    ({ message, passOn }) => passOn(message),
  );
};
