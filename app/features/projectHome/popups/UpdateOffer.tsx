import { useEffect, useState } from 'react';
import { checkKorimoUpdate, type Update } from '#/features/appPages';
import { UpdateModal } from './UpdateModal';
import { useTurn } from './useTurn';

let isOffered = false;

/** Offers a newer version of the application, once in a run. */
export default function UpdateOffer() {
  const [update, setUpdate] = useState<Update>();
  const isMine = useTurn(!!update);
  useEffect(() => {
    if (isOffered) return;
    let isOpen = true;
    void checkKorimoUpdate().then((foundUpdate) => {
      if (!isOpen || !foundUpdate.hasNew) return;
      isOffered = true;
      setUpdate(foundUpdate);
    });
    return () => {
      isOpen = false;
    };
  }, []);
  return <UpdateModal visible={isMine} release={update} onClose={() => setUpdate(undefined)} />;
}
