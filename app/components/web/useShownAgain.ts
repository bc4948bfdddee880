import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useRef } from 'react';

/** Runs when the user comes back to the screen from another one. */
export const useShownAgain = (work: () => void) => {
  const navigation = useContext(NavigationContext);
  const latest = useRef(work);
  latest.current = work;
  useEffect(() => navigation?.addListener('focus', () => latest.current()), [navigation]);
};
