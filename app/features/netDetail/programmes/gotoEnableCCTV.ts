import { appEvents } from '#/core/events';
import { I18n } from '#/core/text/I18n';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { openProgram } from '../page/programs';
import { type Launch, refusing, unsupportedOf } from './launching';

/** Has the cameras looked after: their switches keep loops away from them. `program`: the group of the cameras. */
export const gotoEnableCCTV = ({ program }: Launch) => {
  if (program.isSupport) return openProgram(sceneProgramKeyList.loopPrevention.key);
  const [first] = program.subList ?? [];
  const reason =
    unsupportedOf(program).msg || (first && unsupportedOf(first).msg) || I18n.t('sceneApply.noSupportApply');
  refusing(reason)();
  appEvents.emit('triggerSetbuttonStatus', { unable: false });
};
