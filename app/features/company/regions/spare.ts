import { store } from '#/core/store/store';
import { regionTable } from './regionTable';

// Unused today.

/** Returns the provinces and cities, or undefined if the user has signed out. */
export const getCityList = async () =>
  store.getState().app.nimboAuth ? { code: 0, msg: '', data: regionTable, count: 0 } : undefined;
