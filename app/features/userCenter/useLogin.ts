import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';

/** The current login. */
export const useLogin = () => useSelector(({ app }: StoreState) => app.nimboAuth);
