import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { Constant } from '#/core/constants/Constant';
import { kvStorage } from '#/core/storage/kvStorage';
import type { StoreState } from '#/core/store/types';
import { checkKorimoUpdate, type Update } from '#/features/appPages';
import { getUserAgreementStatus } from '#/services/cloud/agreements';
import { isSwitchedOn } from '../isSwitchedOn';
import { AddUserProfileModal } from './AddUserProfileModal';
import { PublishedNotice } from './PublishedNotice';
import { UpdateModal } from './UpdateModal';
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

let isUpdateOffered = false;

/** A newer version is offered once in a run. */
const useOfferedUpdate = () => {
  const [update, setUpdate] = useState<Update>();
  useEffect(() => {
    if (isUpdateOffered) return;
    let isOpen = true;
    void checkKorimoUpdate().then((found) => {
      if (!isOpen || !found.hasNew) return;
      isUpdateOffered = true;
      setUpdate(found);
    });
    return () => {
      isOpen = false;
    };
  }, []);
  return [update, setUpdate] as const;
};

const ASKED = 'profileAsked';

/** The cloud's editors decide when users are asked about themselves; each account is asked once. */
const useProfileInvitation = (account: string | undefined) => {
  const [invited, setInvited] = useState(false);
  const wanted = useSelector((state: StoreState) => Constant.isIntlVersion() && isSwitchedOn(state, 'userProfile'));
  useEffect(() => {
    if (!wanted || !account) return setInvited(false);
    void kvStorage.load<string[]>(ASKED, (_, asked) => setInvited(!asked?.includes(account)));
  }, [wanted, account]);
  const close = () => {
    setInvited(false);
    void kvStorage.update<string[]>(ASKED, (asked) => [...(asked ?? []), account ?? '']);
  };
  return [invited, close] as const;
};

/** What comes up by itself over the home, one after the other. */
export function HomePopUps() {
  const account = useSelector(accountOf);
  const [userAgreementVisible, setUserAgreementVisible] = useOpenAgreement(account);
  const [update, setUpdate] = useOfferedUpdate();
  const [invited, closeInvitation] = useProfileInvitation(account);
  const agreementTurn = useTurn(!!userAgreementVisible);
  const updateTurn = useTurn(!!update);
  const profileTurn = useTurn(invited);
  return (
    <>
      {userAgreementVisible ? (
        <UserAgreementModal visible={agreementTurn} onAgreed={() => setUserAgreementVisible(false)} />
      ) : null}
      <PublishedNotice isFree={userAgreementVisible === false} />
      <UpdateModal visible={updateTurn} release={update} onClose={() => setUpdate(undefined)} />
      <AddUserProfileModal visible={profileTurn} onClose={closeInvitation} />
    </>
  );
}
