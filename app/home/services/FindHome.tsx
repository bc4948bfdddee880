import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useCurrentHome } from '../project/homes/currentHome';
import { useHomeState } from '../project/homes/useHomeState';
import { useHomes } from '../project/homes/useHomes';

/** Reads the home and keeps it in the store. Shows nothing. */
const HomeReader = ({ home }: { home: NetworkRecord }) => {
  useHomeState(home);
  return null;
};

/** Reads the home for the tools, because the first tab only does so while it is in front. */
export function FindHome() {
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  const { home } = useCurrentHome(useHomes(account).homes);
  return home ? <HomeReader key={home.lnid} home={home} /> : null;
}
