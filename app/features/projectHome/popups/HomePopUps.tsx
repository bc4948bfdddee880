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
const isActivated = ({ app }: StoreState) => app.nimboAuth?.isActivate !== false;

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

/**
 * Returns whether to invite the user to fill in his profile, and a function that puts the invitation off until the next
 * start.
 */
const useProfileInvitation = (account = '') => {
  const [isInvited, setInvited] = useState(false);
  useEffect(() => {
    let isCurrentAccount = true;
    setInvited(false);
    if (!account || !Constant.isIntlVersion()) return;
    void isProfileWanted(account).then((isWanted) => {
      if (isCurrentAccount) setInvited(isWanted);
    });
    return () => {
      isCurrentAccount = false;
    };
  }, [account]);
  const putOff = () => {
    setInvited(false);
    askForProfileLater(account);
  };
  return [isInvited, putOff] as const;
};

/**
 * Shows the pop-ups that appear by themselves over the home, one after another: the user agreement, a notice to all
 * users, a newer version, and the invitation to fill in the profile.
 */
export function HomePopUps() {
  const account = useSelector(accountOf);
  const [userAgreementVisible, setUserAgreementVisible] = useOpenAgreement(account);
  const [isInvited, closeInvitation] = useProfileInvitation(account);
  const isAgreementShown = useTurn(!!userAgreementVisible);
  // A new user first reads how to activate the account, which a dialog tells him at each start.
  const isInvitationShown = useTurn(useSelector(isActivated) && isInvited);
  return (
    <>
      {userAgreementVisible ? (
        <UserAgreementModal visible={isAgreementShown} onAgreed={() => setUserAgreementVisible(false)} />
      ) : null}
      <PublishedNotice isFree={userAgreementVisible === false} />
      <UpdateOffer />
      <AddUserProfileModal visible={isInvitationShown} onClose={closeInvitation} />
    </>
  );
}
