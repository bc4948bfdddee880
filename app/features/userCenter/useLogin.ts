import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';

/** Who is signed in. */
export const useLogin = () => useSelector(({ app }: StoreState) => app.nimboAuth);
