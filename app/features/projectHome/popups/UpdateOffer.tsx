import { useEffect, useState } from 'react';
import { checkKorimoUpdate, type Update } from '#/features/appPages';
import { UpdateModal } from './UpdateModal';
import { useTurn } from './useTurn';

let isOffered = false;

/** Looks for a newer version of the application, and offers it once in a run. */
export default function UpdateOffer() {
  const [update, setUpdate] = useState<Update>();
  const isMyTurn = useTurn(!!update);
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
  return <UpdateModal visible={isMyTurn} release={update} onClose={() => setUpdate(undefined)} />;
}
