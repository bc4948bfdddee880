import { numberText } from '#/core/text/I18n';

type Figure = { value: string; unit: string };

export const getConnectTime = (seconds: number): Figure => {
  if (seconds < 60) return { value: `${seconds}`, unit: 's' };
  if (seconds < 3600) return { value: numberText(seconds / 60, 1), unit: 'm' };
  return { value: numberText(seconds / 3600, 1), unit: 'h' };
};
