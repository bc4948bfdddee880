import { useCallback, useEffect, useRef, useState } from 'react';
import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { shareNetToOthers } from '#/model/share/shareNetToOthers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { askCloud } from './askCloud';

type Invitation = { message?: string; error?: string };

/** The message that the receiver's application finds on the clipboard. */
export const messageOf = ({ networkName }: Pick<NetworkRecord, 'networkName'>, shareCode: string): string => {
  const { account, accountId, firstName, lastName } = store.getState().app.nimboAuth ?? {};
  const account1 = [firstName, lastName].filter(Boolean).join(' ') || account;
  return I18n.t(Constant.isIntlVersion() ? 'netShare.copyThisMessageEn' : 'netShare.copyThisMessage', {
    ...{ networkName, shareCode, accountId, account, account1 },
  });
};

const invite = async (network: NetworkRecord, mode: number, receiver: string): Promise<Invitation> => {
  const offer = () => shareNetToOthers(network.nimboGroupId, null, mode, receiver);
  const { success, msg, shareCode } = await askCloud(network, offer);
  return success && shareCode
    ? { message: messageOf(network, shareCode) }
    : { error: msg || I18n.t('common.unknownError') };
};

/** The invitation for what is chosen: none while the cloud is making it. Each choice is asked for once. */
export const useInvitation = (network: NetworkRecord, mode: number, receiver: string) => {
  const made = useRef(new Map<string, string>());
  const [invitation, setInvitation] = useState<Invitation>({});
  const [tries, setTries] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another try asks again
  useEffect(() => {
    let isWanted = true;
    const choice = `${mode} ${receiver}`;
    const message = made.current.get(choice);
    setInvitation({ message });
    if (message) return;
    void invite(network, mode, receiver).then((next) => {
      if (next.message) made.current.set(choice, next.message);
      if (isWanted) setInvitation(next);
    });
    return () => {
      isWanted = false;
    };
  }, [network, mode, receiver, tries]);
  const retry = useCallback(() => setTries((count) => count + 1), []);
  return { ...invitation, retry };
};
