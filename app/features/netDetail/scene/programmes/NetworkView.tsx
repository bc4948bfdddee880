import type { ReactNode } from 'react';
import { useColumnWidth } from '#/components/pageWidth';
import { Columns } from '#/components/screen/Columns';
import { isNotQO } from '#/model/catalog/deviceKinds';
import { hasSkill } from '#/model/skills/skillNames';
import { ClientsNow, DevicesNow, Figures } from '../../networkPage/Figures';
import { useNetworkState } from '../../networkPage/networkState';
import type { DetailWidgetProps } from '../../widgets/DetailWidgetProps';
import { NetChannelInterference } from '../../widgets/NetChannelInterference';
import { NetScoreBoard } from '../../widgets/NetScoreBoard';
import { NoticeBlackboard } from '../../widgets/NoticeBlackboard';
import { RouterFLow } from '../../widgets/RouterFLow';
import { UserExperience } from '../../widgets/UserExperience';
import { BaseView } from './BaseView';
import { BelowDrawing } from './BelowDrawing';

type Props = DetailWidgetProps & {
  /** Null until the devices, which stand above them, are drawn. */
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
  // The statistics come from the cloud, on site, too.
  const isInCloud = !!network.nimboGroupId;
  // Only after the first read is it known which gateway measures the traffic. None does if a home or wireless router
  // leads the network (`isNotQO`).
  const isSettled = !!data || !isFetching;
  const hasTrends = isInCloud && isSettled && hasSkill(network.skills, 'maintenance') && isNotQO(network);
  const traffic = hasTrends ? <RouterFLow {...target} /> : null;
  const experience = hasTrends ? <UserExperience {...target} /> : null;
  const figures = (
    <Figures>
      <ClientsNow {...target} />
      <DevicesNow {...target} />
      {isInCloud ? <NetScoreBoard {...target} /> : null}
      {isInCloud ? <NetChannelInterference {...target} /> : null}
    </Figures>
  );
  const notices = <NoticeBlackboard {...target} />;
  if (useColumnWidth()) {
    const leftColumn = (
      <>
        <BaseView {...target} tools={tools} asksForScene={asksForScene} />
        {traffic}
        {experience}
      </>
    );
    // Every network has figures, but not all have a plan. Both columns are in view at once, so the notices, which come
    // last, stand above nothing that can be pressed.
    const rightColumn = (
      <>
        {figures}
        {children}
        {rating}
        {notices}
      </>
    );
    return (
      <Columns>
        {leftColumn}
        {rightColumn}
      </Columns>
    );
  }
  return (
    <Columns>
      <BaseView {...target} tools={tools} asksForScene={asksForScene}>
        {figures}
      </BaseView>
      <BelowDrawing isDrawn={!!tools}>
        {notices}
        {children}
        {traffic}
        {experience}
        {rating}
      </BelowDrawing>
    </Columns>
  );
}
