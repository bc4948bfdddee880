import { useEffect, useState } from 'react';
import { RunProgress } from '#/components/screen/RunProgress';
import { I18n, withUnit } from '#/core/text/I18n';

type Props = { seconds: number; title: string; note?: string };

/**
 * Shows the progress of something that takes about `seconds`, and counts them down. If it takes longer, the figures
 * vanish.
 */
export function Searching({ seconds, title, note }: Props) {
  const [remainingSeconds, setRemainingSeconds] = useState(seconds);
  useEffect(() => {
    const timer = setInterval(() => setRemainingSeconds((now) => Math.max(now - 1, 0)), 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <RunProgress
      needsPhone
      // It may take longer, nobody knows how long.
      figure={remainingSeconds ? withUnit(remainingSeconds, I18n.t('common.second')) : undefined}
      percent={remainingSeconds ? (100 * (seconds - remainingSeconds)) / seconds : undefined}
      title={title}
      note={note}
    />
  );
}
