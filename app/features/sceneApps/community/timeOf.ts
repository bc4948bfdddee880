import { formatDateTime } from '#/core/helpers/format';

/** Formats a time from the cloud in the phone's time zone. */
export const timeOf = (time: number | string) => formatDateTime(new Date(time), 'yyyy-MM-dd hh:mm:ss');
