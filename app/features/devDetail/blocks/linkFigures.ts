import { I18n } from '#/core/text/I18n';

export { getFlowRate as getMbps } from '#/core/helpers/rates';

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** The seconds that a link has been up, in words. */
export const getConnectTime = (seconds: number): string => {
  const [day, hour] = [Math.floor(seconds / DAY), Math.floor((seconds % DAY) / HOUR)];
  const [min, sec] = [Math.floor((seconds % HOUR) / MINUTE), Math.floor(seconds % MINUTE)];
  const key = day ? 'days' : hour ? 'hours' : min ? 'minutes' : 'seconds';
  return I18n.t(`devDetail.linkTIme.${key}`, { day, hour, min, sec });
};
