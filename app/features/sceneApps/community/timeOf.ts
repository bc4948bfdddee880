import { formatDateTime } from '#/core/helpers/format';

/** When something happened, as the cloud tells it, in the phone's time. */
export const timeOf = (time: number | string) => formatDateTime(new Date(time), 'yyyy-MM-dd hh:mm:ss');
