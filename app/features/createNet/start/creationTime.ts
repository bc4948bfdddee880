import { I18n } from '#/core/text/I18n';

/** "1 min 20 s" */
export const spentTime = (milliseconds: number): string => {
  const all = Math.floor(milliseconds / 1000);
  const hours = Math.floor(all / 3600);
  return [
    ...(hours ? [hours, I18n.t('common.hour')] : []),
    ...(all >= 60 ? [Math.floor((all % 3600) / 60), I18n.t('common.minute')] : []),
    all % 60,
    I18n.t('common.second'),
  ].join(' ');
};

const ranks = [
  { upTo: 80000, ratio: '90%' },
  { upTo: 130000, ratio: '60%' },
  { upTo: 220000, ratio: '35%' },
];

/** How many of all installers needed longer. */
export const rankOf = (milliseconds: number): string => ranks.find(({ upTo }) => milliseconds <= upTo)?.ratio ?? '10%';
