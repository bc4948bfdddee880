import { useState } from 'react';
import { NpsRating } from '#/components/feedback/NpsRating';
import { NpsSurvey } from '#/components/feedback/npsSurvey';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';

/** Asks once for each network how its set-up went. */
export function Rating({ network }: { network: NetworkRecord }) {
  const [isClosed, setClosed] = useState(network.isCloseNpsRating === true);
  if (isClosed) return null;
  const close = () => {
    setClosed(true);
    network.isCloseNpsRating = true;
    void networkStore.updateNetwork({ lnid: network.lnid, isCloseNpsRating: true });
  };
  return <NpsRating network={network} {...NpsSurvey.kaijuNew} modalCb={close} />;
}
