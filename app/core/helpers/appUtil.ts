import dayjs from 'dayjs';
import { Dimensions } from 'react-native';
import { getUUID } from '#/core/helpers/ids';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';

/** The size of the window when the application started. */
export const { width: ScreenWidth, height: ScreenHeight } = Dimensions.get('window');

export const appUtil = {
  /** Converts a length from a design that is 750 points wide. */
  pxTodp: (x: number): number => (x * ScreenWidth) / 750,

  getNowDate: (): string => dayjs().format('YYYY-MM-DD'),
  getTommorDate: (): string => dayjs().add(1, 'day').format('YYYY-MM-DD'),
  getTimeFomatByStr: (value: number | string): string => dayjs(value).format('YYYY-MM-DD HH:mm:ss'),
  getTimeFomat: (): string => dayjs().format('YYYY-MM-DD H:m:ss'),

  /** Returns the phone's id for the cloud, which is made on first use, and the login. */
  _getStaIdAndNimboAuth: () => {
    const { phoneMac, nimboAuth } = store.getState().app;
    if (phoneMac) return { staId: phoneMac, nimboAuth };
    const staId = getUUID();
    store.dispatch(appActions.setPhoneMac(staId));
    return { staId, nimboAuth };
  },

  getUserInfo: () => {
    const { account = '', userFlag = '' } = store.getState().app.nimboAuth ?? {};
    return { account, userFlag };
  },
};
