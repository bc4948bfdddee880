import type { ReactNode } from 'react';
import { isNotQO } from '#/model/catalog/deviceKinds';
import { hasSkill } from '#/model/skills/skillNames';
import { useNetworkState } from '../page/networkState';
import type { DetailWidgetProps } from '../widgets/DetailWidgetProps';
import { NoticeBlackboard } from '../widgets/NoticeBlackboard';
import { RouterFLow } from '../widgets/RouterFLow';
import { UserExperience } from '../widgets/UserExperience';

type Props = DetailWidgetProps & {
  /** How the network is divided. */
  children?: ReactNode;
};

/** What is to be told of a network, and how it served its clients over the last day. */
export function DetailView({ children, ...given }: Props) {
  const { network, fromNimbo } = given;
  const { data, isFetching } = useNetworkState(network, fromNimbo).read;
  // Which gateway tells of the traffic is known only then. The statistics lie in the cloud, also for whoever is on site.
  const isSettled = !!data || !isFetching;
  const hasTrends = isSettled && !!network.nimboGroupId && hasSkill(network.skills, 'maintenance') && isNotQO(network);
  return (
    <>
      <NoticeBlackboard {...given} />
      {children}
      {hasTrends ? <RouterFLow {...given} /> : null}
      {hasTrends ? <UserExperience {...given} /> : null}
    </>
  );
}
