import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { Constant } from '#/core/constants/Constant';
import type { StoreState } from '#/core/store/types';
import { isProfileSaved } from '#/features/account';
import { getUserAgreementStatus } from '#/services/cloud/agreements';
import { isSwitchedOn } from '../isSwitchedOn';
import { AddUserProfileModal } from './AddUserProfileModal';
import { PublishedNotice } from './PublishedNotice';
import UpdateOffer from './UpdateOffer';
import { UserAgreementModal } from './UserAgreementModal';
import { useTurn } from './useTurn';

const accountOf = ({ app }: StoreState) => app.nimboAuth?.account;

/** Whether the user still has to accept the latest agreement; nothing while that is unknown. A failure holds nobody up. */
const useOpenAgreement = (account: string | undefined) => {
  const [open, setOpen] = useState<boolean>();
  useEffect(() => {
    let current = true;
    setOpen(undefined);
    if (!account) return;
    void getUserAgreementStatus().then(({ success, data }) => {
      if (current) setOpen(success && data?.agree === false);
    });
    return () => {
      current = false;
    };
  }, [account]);
  return [open, setOpen] as const;
};

/** Accounts whose user has put it off. He is asked again when the application starts anew. */
const putOff = new Set<string>();

/** The cloud's editors decide when users are asked about themselves; who has saved his profile isn't asked any more. */
const useProfileInvitation = (account = '') => {
  const [invited, setInvited] = useState(false);
  const wanted = useSelector((state: StoreState) => Constant.isIntlVersion() && isSwitchedOn(state, 'userProfile'));
  useEffect(() => {
    let current = true;
    setInvited(false);
    if (!wanted || !account || putOff.has(account)) return;
    void isProfileSaved(account).then((isSaved) => {
      if (current) setInvited(!isSaved);
    });
    return () => {
      current = false;
    };
  }, [wanted, account]);
  const close = () => {
    setInvited(false);
    putOff.add(account);
  };
  return [invited, close] as const;
};

/** What comes up by itself over the home, one after the other. */
export function HomePopUps() {
  const account = useSelector(accountOf);
  const [userAgreementVisible, setUserAgreementVisible] = useOpenAgreement(account);
  const [invited, closeInvitation] = useProfileInvitation(account);
  const agreementTurn = useTurn(!!userAgreementVisible);
  const profileTurn = useTurn(invited);
  return (
    <>
      {userAgreementVisible ? (
        <UserAgreementModal visible={agreementTurn} onAgreed={() => setUserAgreementVisible(false)} />
      ) : null}
      <PublishedNotice isFree={userAgreementVisible === false} />
      <UpdateOffer />
      <AddUserProfileModal visible={profileTurn} onClose={closeInvitation} />
    </>
  );
}
