import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { Constant } from '#/core/constants/Constant';
import type { StoreState } from '#/core/store/types';
import { askForProfileLater, isProfileWanted } from '#/features/account';
import { getUserAgreementStatus } from '#/services/cloud/agreements';
import { AddUserProfileModal } from './AddUserProfileModal';
import { PublishedNotice } from './PublishedNotice';
import UpdateOffer from './UpdateOffer';
import { UserAgreementModal } from './UserAgreementModal';
import { useTurn } from './useTurn';

const accountOf = ({ app }: StoreState) => app.nimboAuth?.account;

/** Whether the user still has to accept the latest agreement. Undefined until that is known, false after a failure. */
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

/** Whether to invite the user to fill in his profile. If he puts it off, he is invited at the next start. */
const useProfileInvitation = (account = '') => {
  const [invited, setInvited] = useState(false);
  useEffect(() => {
    let current = true;
    setInvited(false);
    if (!account || !Constant.isIntlVersion()) return;
    void isProfileWanted(account).then((isWanted) => {
      if (current) setInvited(isWanted);
    });
    return () => {
      current = false;
    };
  }, [account]);
  const close = () => {
    setInvited(false);
    askForProfileLater(account);
  };
  return [invited, close] as const;
};

/** The pop-ups that appear by themselves over the home, one after another. */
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
