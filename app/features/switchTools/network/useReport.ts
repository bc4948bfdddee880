import { useEffect, useRef } from 'react';

/** Calls `report` once everything is read, and again whenever `state` changes: what is reported, as a text. */
export const useReport = (isRead: boolean, state: string, report: () => void) => {
  const latestReport = useRef(report);
  latestReport.current = report;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the opener hears of what has changed, and of nothing unread
  useEffect(() => {
    if (isRead) latestReport.current();
  }, [isRead, state]);
};
