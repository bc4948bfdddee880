import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { type Routes, replace } from '#/core/navigation';

/** An upgrade has begun: its progress takes the place of the screen in front. */
export const openRunning = ({ network, fromNimbo }: Pick<Routes['Upgrading'], 'network' | 'fromNimbo'>) => {
  refreshNetInfoDetail(fromNimbo);
  replace('Upgrading', { network, fromNimbo, isScheduleUpgrade: false });
};
