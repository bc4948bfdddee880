import { appEvents } from '#/core/events';
import { I18n } from '#/core/text/I18n';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { chooseProgram, openProgram } from '../../networkPage/programs';
import { type Launch, refusing, unsupportedOf } from './launching';

const { key } = sceneProgramKeyList.loopPrevention;

/** Shows loop prevention, whose card switches it on at all switches. `program`: the group of the cameras. */
export const gotoEnableCCTV = ({ program }: Launch) => {
  if (program.isSupport) {
    openProgram(key, true);
    const loops = program.subList?.find((sub) => sub.key === key);
    if (loops) chooseProgram(loops.name, 'sub');
    return;
  }
  const [first] = program.subList ?? [];
  const reason =
    unsupportedOf(program).msg || (first && unsupportedOf(first).msg) || I18n.t('sceneApply.noSupportApply');
  refusing(reason)();
  appEvents.emit('triggerSetbuttonStatus', { unable: false });
};
