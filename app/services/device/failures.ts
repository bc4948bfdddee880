import { I18n } from '#/core/text/I18n';
import { messageOf, reworded, textOf } from './DeviceError';
import type { DeviceData } from './deviceCommand';

export const sessionEnded = (error: unknown) => (error as { code?: number } | undefined)?.code === 401;

/** For `failure`: 401 when the session has ended, else 1005. */
export const numbered = (error: unknown) => (sessionEnded(error) ? { code: 401 } : { code: 1005, msg: textOf(error) });

/** Puts the operation's own text in front of why it failed. For operations of the plain form. */
export const titled =
  <A extends unknown[], T>(key: string, operation: (...args: A) => Promise<T>) =>
  async (...args: A): Promise<T> => {
    try {
      return await operation(...args);
    } catch (error) {
      throw reworded(I18n.t(key) + messageOf(error), error);
    }
  };

export type Recorded<T = DeviceData> =
  { code: number; success: true; msg: ''; data: T } | { code: -1; success: false; msg: string; data: '' };

/** Tells a failure as a record in place of an error. */
export const recorded =
  <A extends unknown[], T>(operation: (...args: A) => Promise<T>, say = messageOf) =>
  async (...args: A): Promise<Recorded<T>> => {
    try {
      return { code: 0, success: true, msg: '', data: await operation(...args) };
    } catch (error) {
      return { code: -1, success: false, msg: say(error), data: '' };
    }
  };

/** For `recorded`: one text whatever happened. */
export const notNow = () => I18n.t('utils.invalidThisOperateNowTip3');
