import { store } from '#/core/store/store';
import type { AppSlice } from '#/core/store/types';
import type { NetworkRecord } from './NetworkRecord';

/** Networks that were made while nobody was signed in are everybody's. */
export const isOwnedBy =
  (account: string | null | undefined) =>
  ({ nimboUserId }: Pick<NetworkRecord, 'nimboUserId'>): boolean =>
    !nimboUserId || nimboUserId === account;

/** Whose networks are in sight: who is signed in, or whose login has run out. */
export const getOwner = (
  { nimboAuth, owner }: Pick<AppSlice, 'nimboAuth' | 'owner'> = store.getState().app,
): string | undefined => (nimboAuth ? nimboAuth.account : (owner ?? undefined));
