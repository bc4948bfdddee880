import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { loginAuth } from '#/features/account';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { gotoCreateNet } from '../project/add/addRouter';
import { useCurrentHome } from '../project/homes/currentHome';
import { isInCloud } from '../project/homes/readHomes';
import { useHomeState } from '../project/homes/useHomeState';
import { useHomes } from '../project/homes/useHomes';
import { NotReached } from './NotReached';

type Query = { error: unknown; isFetching: boolean; refetch: () => unknown };

/** Shows that something is being read, or why it could not be. */
const Waiting = ({ query }: { query: Query }) =>
  query.error && !query.isFetching ? (
    <Failure title={I18n.t('home.notRead')} error={query.error} onRetry={query.refetch} />
  ) : (
    <>
      <Skeleton kind="rows" />
      <Skeleton kind="rows" rows={4} />
    </>
  );

const HomeReader = ({ home }: { home: NetworkRecord }) => <Waiting query={useHomeState(home)} />;

/**
 * Shows a signed-in user why there is no home to show: it is still being read, the cloud doesn't have it, or he has
 * none and can add a router. Reads his homes itself, because the first tab only does so while it is in front.
 */
function MissingHome({ account, text }: { account: string; text: string }) {
  const t = I18n.t;
  const { homes, homesQuery } = useHomes(account);
  const { home } = useCurrentHome(homes);
  if (home) return isInCloud(home) ? <HomeReader key={home.lnid} home={home} /> : <NotReached home={home} />;
  if (homesQuery.isPending || homesQuery.error) return <Waiting query={homesQuery} />;
  return (
    <Empty
      icon="home"
      title={t('baseScene.noHome')}
      text={text}
      action={t('createNet.addRouter')}
      onAction={() => void gotoCreateNet()}
    />
  );
}

type Props = {
  top: ReactNode;
  /** What the tab is for. */
  text: string;
};

/** A tab without a home to show. It says why: the home is still being read, there is none, or nobody is signed in. */
export function NoHomeYet({ top, text }: Props) {
  const t = I18n.t;
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account);
  return (
    <Screen top={top}>
      {account ? (
        <MissingHome account={account} text={text} />
      ) : (
        <Empty
          icon="account"
          title={t('baseScene.signedOut')}
          text={text}
          action={t('NetInfoDetail.goLogin')}
          onAction={() => void loginAuth(undefined, 'HomeLogin', { isBase: true })}
        />
      )}
    </Screen>
  );
}
