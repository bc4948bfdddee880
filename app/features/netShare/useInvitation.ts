import { useEffect, useRef, useState } from 'react';
import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { shareNetToOthers } from '#/model/share/shareNetToOthers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';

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
  const { success, msg, shareCode } = await callInTenant(network, offer);
  return success && shareCode
    ? { message: messageOf(network, shareCode) }
    : { error: msg || I18n.t('common.unknownError') };
};

/** The invitation for what is chosen: none while the cloud is making it. Each choice is asked for once. */
export const useInvitation = (network: NetworkRecord, mode: number, receiver: string) => {
  const choice = `${network.nimboGroupId} ${mode} ${receiver}`;
  const asked = useRef(new Set<string>());
  const [invitations, setInvitations] = useState<Record<string, Invitation>>({});
  const ask = () => {
    if (asked.current.has(choice)) return;
    asked.current.add(choice);
    const keep = (invitation: Invitation) => setInvitations((now) => ({ ...now, [choice]: invitation }));
    keep({});
    void invite(network, mode, receiver).then((invitation) => {
      if (invitation.error) asked.current.delete(choice);
      keep(invitation);
    });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: the choice holds what it depends on
  useEffect(ask, [choice]);
  return { ...invitations[choice], retry: ask };
};
