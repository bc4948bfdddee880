import { useSelector } from 'react-redux';
import { CSE, Provider, Sale } from '#/core/helpers/roles';
import type { StoreState } from '#/core/store/types';
import { useRead } from '#/core/useRead';
import { useMembership } from '#/features/company';
import { checkPublishRight } from './eventCalls';

/**
 * Returns the user's rights, by his company. `isCseUser`: he may see the events of all partners. `hasRightsToPublic`:
 * he may publish his own as online meetings. `knownRights`: the rights that another screen has read.
 */
export const useEventRights = (knownRights: { isCseUser?: boolean; hasRightsToPublic?: boolean } = {}) => {
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  const { team } = useMembership();
  const isVad = team?.teamType === Provider;
  const { data } = useRead(['publishWorkshops', account, `${isVad}`], async () =>
    account && isVad ? checkPublishRight(account) : { success: true, enablePublish: false },
  );
  const isCseUser = knownRights.isCseUser || [CSE, Sale].includes(team?.teamType ?? '');
  return { isVad, isCseUser, hasRightsToPublic: knownRights.hasRightsToPublic || isCseUser || !!data?.enablePublish };
};
