import { store } from '#/core/store/store';
import { regionTable } from './regionTable';

// Nobody uses this today.

/** The provinces and cities for who is signed in. They are part of the application. */
export const getCityList = async () =>
  store.getState().app.nimboAuth ? { code: 0, msg: '', data: regionTable, count: 0 } : undefined;
