import type { ReactNode } from 'react';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/components/screen/SignedIn';
import { Skeleton } from '#/components/screen/Skeleton';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import type { EventRecord } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { useRead } from '#/core/useRead';
import { EndRow } from './EndRow';
import { endRelation, type Relation, type RequestKind } from './relations';

/** Withdraws a request, or ends the relation that came of it. */
export type EndAction = { text: string; question: string; successText: string; event: EventRecord };

type Props = {
  route: { key: string };
  kind: RequestKind;
  card: (relation: Relation) => ReactNode;
  endAction: (relation: Relation) => EndAction;
  /** The screen for a new request. */
  form: ReactNode;
};

/** Shows the form for a request or, once it is sent, its state. */
export const RequestPage = (props: Props) => (
  <SignedIn>{(account) => <RequestOrForm {...props} account={account} />}</SignedIn>
);

/**
 * Shows the user's request, or the relation that it has led to, with a button to end it. If there is neither, shows the
 * form that sends a request.
 */
function RequestOrForm({ route, kind, card, endAction, form, account }: Props & { account: string }) {
  const query = useRead([kind.key, account], kind.read);
  const ending = useWrite(
    async (relation: Relation) => {
      await endRelation(kind, relation);
      return endAction(relation).successText;
    },
    [kind.key],
    (successText) => {
      toast.showCenterTips(successText, 3000);
      back(route);
    },
  );
  return (
    <ReadingScreen query={query} loading={<Skeleton />}>
      {(relation) => {
        if (relation.state !== 'waiting' && relation.state !== 'bound') return form;
        const { text, question, event } = endAction(relation);
        const end = () => {
          trackEvent(event);
          ending.run(relation);
        };
        return (
          <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
            {query.error ? <StaleNotice error={query.error} onRetry={query.refetch} /> : null}
            {card(relation)}
            <EndRow text={text} question={question} isBusy={ending.isBusy} onEnd={end} />
          </Screen>
        );
      }}
    </ReadingScreen>
  );
}
