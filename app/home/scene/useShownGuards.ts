import { useEffect, useRef, useState } from 'react';
import { sameMac } from '#/core/helpers/mac';
import { useIsInFront } from '#/core/inFront';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { useVisit } from '../shared/useVisit';

/** The other items of the tab don't need the limits for children, so the user waits no longer for them. */
const MAX_WAIT_MS = 1500;

/**
 * Returns the children's devices that the tab shows above its items, or undefined while it waits for them. `staList`: the
 * home's clients. `isReading`: it isn't known yet which of them have limits for children.
 *
 * Which devices these are is settled once for each visit to the tab: a card that comes or goes later would move the
 * items. A device whose limits have ended meanwhile stays, without `isConfigAcl`.
 */
export const useShownGuards = (staList: AclStaInfo[] = [], isReading: boolean): AclStaInfo[] | undefined => {
  const isInFront = useIsInFront();
  const visit = useVisit();
  const [isPatient, setPatient] = useState(true);
  useEffect(() => {
    if (!isInFront || !isReading) return;
    const timer = setTimeout(() => setPatient(false), MAX_WAIT_MS);
    return () => clearTimeout(timer);
  }, [isInFront, isReading]);
  const shown = useRef<{ visit?: number; clients: AclStaInfo[] }>({ clients: [] });
  if (isReading && isPatient) return undefined;
  const isSettled = shown.current.visit === visit;
  const clients = isSettled
    ? shown.current.clients.map(
        (client) => staList.find(({ mac }) => sameMac(mac, client.mac)) ?? { ...client, isConfigAcl: false },
      )
    : staList.filter(({ isConfigAcl }) => isConfigAcl);
  shown.current = { visit, clients };
  return clients;
};
