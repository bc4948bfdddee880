import { dayPattern, formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';

const weekdays = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

/** "3-7" for the 7th of March. */
export const dayLabel = (time: number | string): string => formatDateTime(new Date(time), dayPattern('M-d'));

/** "3-7 Sun" */
export const dayAndWeekday = (time: number | string): string =>
  `${dayLabel(time)} ${I18n.t(`common.${weekdays[new Date(time).getDay()]}`)}`;
