import type { ReactNode } from 'react';
import { useColumnWidth } from '#/components/pageWidth';
import { Columns } from '#/components/screen/Columns';
import { isNotQO } from '#/model/catalog/deviceKinds';
import { hasSkill } from '#/model/skills/skillNames';
import { useNetworkState } from '../../networkPage/networkState';
import type { DetailWidgetProps } from '../../widgets/DetailWidgetProps';
import { NoticeBlackboard } from '../../widgets/NoticeBlackboard';
import { RouterFLow } from '../../widgets/RouterFLow';
import { UserExperience } from '../../widgets/UserExperience';
import { BaseView } from './BaseView';
import { BelowDrawing } from './BelowDrawing';

type Props = DetailWidgetProps & {
  tools: ReactNode;
  /** Asks how the set-up went. */
  rating: ReactNode;
  asksForScene?: boolean;
  /** How the network is divided. */
  children?: ReactNode;
};

/**
 * Shows the devices and tools of a network, its notices, and how it served its clients over the last day; on wide
 * screens in two columns.
 */
export function NetworkView({ tools, rating, asksForScene, children, ...target }: Props) {
  const { network, fromNimbo } = target;
  const { data, isFetching } = useNetworkState(network, fromNimbo).query;
  // Only after the first read is it known which gateway measures the traffic. The statistics come from the cloud, on
  // site, too. There are none if a home or wireless router leads the network (`isNotQO`).
  const isSettled = !!data || !isFetching;
  const hasTrends = isSettled && !!network.nimboGroupId && hasSkill(network.skills, 'maintenance') && isNotQO(network);
  const traffic = hasTrends ? <RouterFLow {...target} /> : null;
  // Fills the left column, which would end halfway down the right one.
  const hasTwoColumns = !!useColumnWidth();
  const leftColumn = (
    <>
      <BaseView {...target} tools={tools} asksForScene={asksForScene} />
      {hasTwoColumns ? traffic : null}
    </>
  );
  const rightColumn = (
    <>
      <NoticeBlackboard {...target} />
      {children}
      {hasTwoColumns ? null : traffic}
      {hasTrends ? <UserExperience {...target} /> : null}
      {rating}
    </>
  );
  return (
    <Columns>
      {leftColumn}
      {hasTwoColumns ? rightColumn : <BelowDrawing {...target}>{rightColumn}</BelowDrawing>}
    </Columns>
  );
}
