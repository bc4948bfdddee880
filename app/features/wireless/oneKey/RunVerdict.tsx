import { ResultHeader } from '#/components/screen/ResultHeader';
import { I18n } from '#/core/text/I18n';

type Props = {
  /** Negative if the Wi-Fi became worse. */
  percent?: string;
  points?: number;
  /** When the run ended. */
  time?: string;
};

const verdictOf = (percent: number) => {
  if (percent > 0) return { key: 'zarMgr.better', tone: 'success' } as const;
  if (percent < 0) return { key: 'zarMgr.worse', tone: 'warning' } as const;
  return { key: 'zarMgr.asBefore', tone: 'primary' } as const;
};

/** Says whether a run improved the Wi-Fi. */
export function RunVerdict({ percent = '0', points = 0, time }: Props) {
  const change = Number.parseFloat(percent) || 0;
  const { key, tone } = verdictOf(change);
  const title = I18n.t(key, { percent: Math.abs(change) });
  return <ResultHeader tone={tone} title={title} text={I18n.t('zarMgr.points', { count: points })} note={time} />;
}
