import { appEvents } from '#/core/events';
import { I18n } from '#/core/text/I18n';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { chooseProgram, openProgram } from '../../networkPage/programs';
import { type Launch, obstacleOf, refuseWith } from './launching';

const { key: loopPreventionKey } = sceneProgramKeyList.loopPrevention;

/** Shows loop prevention, whose card switches it on at all switches. `program`: the group of the cameras. */
export const gotoEnableCCTV = ({ network, program }: Launch) => {
  if (program.isSupport) {
    openProgram(network, loopPreventionKey, true);
    const loopPrevention = program.subList?.find(({ key }) => key === loopPreventionKey);
    if (loopPrevention) chooseProgram(network, loopPrevention.name, 'sub');
    return;
  }
  const [firstOfGroup] = program.subList ?? [];
  const reason = obstacleOf(program).msg || (firstOfGroup && obstacleOf(firstOfGroup).msg);
  refuseWith(reason || I18n.t('sceneApply.noSupportApply'))();
  appEvents.emit('triggerSetbuttonStatus', { unable: false });
};
