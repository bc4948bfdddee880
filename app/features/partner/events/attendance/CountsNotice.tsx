import { LateNotice } from '#/components/screen/LateNotice';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { I18n } from '#/core/text/I18n';

type Query = { data?: object; error: unknown; isFetching: boolean; refetch: () => unknown };

/** Reads again what could not be read. */
export const refetchFailed = (queries: Query[]) => {
  for (const { error, refetch } of queries) if (error) void refetch();
};

type Props = {
  counts: Query[];
  /** What else the page reads. If that has failed, too, the button reads it with the numbers. */
  others?: Query[];
};

/** Says at the screen's foot that numbers of visitors could not be read, or not again, and offers to read them again. */
export function CountsNotice({ counts, others = [] }: Props) {
  const failedQueries = counts.filter(({ error, isFetching }) => error && !isFetching);
  const [failedQuery] = failedQueries;
  if (!failedQuery) return null;
  const readAgain = () => refetchFailed([...counts, ...others]);
  if (failedQueries.every(({ data }) => data)) return <StaleNotice error={failedQuery.error} onRetry={readAgain} />;
  return <LateNotice text={I18n.t('Workshop.countNotRead')} {...recoveryAction(failedQuery.error, readAgain)} />;
}
