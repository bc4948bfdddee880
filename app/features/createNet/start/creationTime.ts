import type { Drawing } from '#/components/picture/drawing';
import { I18n } from '#/core/text/I18n';

/** "1 min 20 s" */
export const spentTime = (milliseconds: number): string => {
  const totalSeconds = Math.floor(milliseconds / 1000);
  const hours = Math.floor(totalSeconds / 3600);
  return [
    ...(hours ? [hours, I18n.t('common.hour')] : []),
    ...(totalSeconds >= 60 ? [Math.floor((totalSeconds % 3600) / 60), I18n.t('common.minute')] : []),
    totalSeconds % 60,
    I18n.t('common.second'),
  ].join(' ');
};

type Rank = {
  /** How many of all installers needed longer. */
  ratio: string;
  picture: Drawing;
};

const ranks: (Rank & { upTo: number })[] = [
  { upTo: 80000, ratio: '90%', picture: { kind: 'one', icon: 'rocket-launch', tone: 'success' } },
  { upTo: 130000, ratio: '60%', picture: { kind: 'one', icon: 'lightning-bolt', tone: 'primary' } },
  { upTo: 220000, ratio: '35%', picture: { kind: 'one', icon: 'speedometer', tone: 'primary' } },
];
const lastRank: Rank = { ratio: '10%', picture: { kind: 'one', icon: 'walk', tone: 'neutral' } };

export const rankOf = (milliseconds: number): Rank => ranks.find(({ upTo }) => milliseconds <= upTo) ?? lastRank;
