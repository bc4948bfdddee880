import { useState } from 'react';
import { getOwner } from '#/model/store/ownership';

/**
 * Returns whether the user has signed out since the page opened. The page then closes after a moment, and must not offer
 * him to sign in meanwhile. Call it where the component also reads the login, so that it is drawn again.
 */
export const useIsSigningOut = (): boolean => {
  const [hadOwner] = useState(() => !!getOwner());
  return hadOwner && !getOwner();
};
