import { store } from '#/core/store/store';
import type { AppSlice } from '#/core/store/types';
import type { NetworkRecord } from './NetworkRecord';

/** Returns whether the account owns a network. Networks made while nobody was signed in belong to everybody. */
export const isOwnedBy =
  (account: string | null | undefined) =>
  ({ nimboUserId }: Pick<NetworkRecord, 'nimboUserId'>): boolean =>
    !nimboUserId || nimboUserId === account;

/** Returns the account whose networks are shown: the signed-in user's, or that of an expired login. */
export const getOwner = (
  { nimboAuth, owner }: Pick<AppSlice, 'nimboAuth' | 'owner'> = store.getState().app,
): string | undefined => (nimboAuth ? nimboAuth.account : (owner ?? undefined));
