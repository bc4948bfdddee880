import { formatDateTime } from '#/core/helpers/format';

type Time = string | number | Date;

const NOON = 12;

/** Returns noon in UTC of a day that the user has picked: a cloud in another time zone prints the same day then. */
export const noonOf = (date: Date): Date =>
  new Date(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate(), NOON));

/** Returns a time of the day that a report is dated. Other times than those of `noonOf` mean the phone's day. */
export const deliveryDate = (time: Time): Date => {
  const date = new Date(time);
  const [year, month, day] = [date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate()];
  return date.getTime() === Date.UTC(year, month, day, NOON) ? new Date(year, month, day, NOON) : date;
};

export const deliveryDay = (time: Time = ''): string => formatDateTime(deliveryDate(time), 'yyyy-MM-dd');
