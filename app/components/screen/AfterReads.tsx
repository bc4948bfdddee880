import { useIsFetching } from '@tanstack/react-query';
import { type ReactNode, useEffect, useState } from 'react';
import { useIsInFront } from '#/core/inFront';
import { useIsLoadingCode } from '#/core/lazyScreen';

/** A part of the page may start another read once it has the result of the last one. */
const PAUSE_BETWEEN_READS_MS = 400;

/** On a slow phone, the code of a part may keep everything else waiting, and its first read begins only then. */
const STEPS = 4;

type Props = {
  /** Shown until then, for a page on which nothing stands above. */
  loading?: ReactNode;
  children: ReactNode;
};

/** Shows its children once the page has read all that stands above them, which would push them down. */
export function AfterReads({ loading = null, children }: Props) {
  const isLoadingCode = useIsLoadingCode();
  const isFetching = useIsFetching({ predicate: (query) => query.isActive() && query.state.status === 'pending' }) > 0;
  const isReading = isLoadingCode || isFetching;
  // A covered page doesn't read.
  const isInFront = useIsInFront();
  const [isRead, setRead] = useState(false);
  useEffect(() => {
    if (isReading || isRead || !isInFront) return;
    let steps = 0;
    const timer = setInterval(() => ++steps === STEPS && setRead(true), PAUSE_BETWEEN_READS_MS / STEPS);
    return () => clearInterval(timer);
  }, [isReading, isRead, isInFront]);
  return isRead ? children : loading;
}
