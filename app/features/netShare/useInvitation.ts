/*
 * Makes the text of an invitation around a share code from the cloud. A choice of mode and
 * receiver goes through `useWrite`, which obtains the message and then hands it to the caller's
 * `passOn`, for instance to copy it. Messages are kept by choice, so repeating a choice creates no
 * second code.
 */
import { useRef, useState } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { userLogShare } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { shareNetToOthers } from '#/model/share/shareNetToOthers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getAppName } from '#/platform/phone';

type Choice = { mode: number; receiver: string };

/** Returns the message that the receiver copies for his application. */
export const invitationText = ({ networkName }: Pick<NetworkRecord, 'networkName'>, shareCode: string): string => {
  const { account, accountId, firstName, lastName } = store.getState().app.nimboAuth ?? {};
  // Falls back to the account if there is no name: 'Ann' without a last name gives 'Ann', and two
  // empty names give the account.
  const account1 = [firstName, lastName].filter(Boolean).join(' ') || account;
  return I18n.t(Constant.isIntlVersion() ? 'netShare.copyThisMessageEn' : 'netShare.copyThisMessage', {
    networkName,
    shareCode,
    accountId,
    account,
    account1,
    app: getAppName(),
  });
};

/** Returns a code that shares the network with whoever gets it. */
export const makeShareCode = async (network: NetworkRecord, mode?: number, receiver?: string): Promise<string> => {
  const { shareCode } = await atCloud(network, (groupId) => shareNetToOthers(groupId, null, mode, receiver));
  // Thrown before the share is logged, so a reply without a code is neither counted nor made into
  // a message.
  if (!shareCode) throw new Error(I18n.t('common.unknownError'));
  const { networkShare } = userLogData;
  userLogShare(networkShare, networkShare.networkSharing, network.nimboGroupId, network.lnid);
  return shareCode;
};

/** Creates one invitation for each choice, when it is first sent or copied. */
export const useInvitation = (network: NetworkRecord) => {
  // A ref keeps the messages between renders without causing one.
  const messages = useRef<Record<string, string>>({});
  const [fault, setFault] = useState<string>();
  const write = useWrite(
    async ({ mode, receiver }: Choice, passOn: (message: string) => void) => {
      const choice = `${mode} ${receiver}`;
      // `??=` asks the cloud only if this choice, such as '3 Colleague', has no message yet. If
      // the request fails, nothing is assigned and the next attempt asks again.
      messages.current[choice] ??= invitationText(network, await makeShareCode(network, mode, receiver));
      return { message: messages.current[choice], passOn };
    },
    [],
    ({ message, passOn }) => passOn(message),
    { setFault },
  );
  return { ...write, fault };
};
