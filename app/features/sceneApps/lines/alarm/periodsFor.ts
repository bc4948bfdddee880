import { I18n } from '#/core/text/I18n';
import type { Period } from './lineTraffic';

export const periodsFor = (...periods: Period[]) =>
  periods.map((val) => ({ val, name: I18n.t(`bandWidthMonitor.${val}`) }));
