import { useEffect, useRef } from 'react';
import { askBefore } from '#/components/overlay/askBefore';
import { leftoverOf } from '#/core/changes/useWrite';
import { back, useBackButton, useUnsaved } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

const words = (key: string) => I18n.t(`makeSchemes.${key}`);

/**
 * What leaving would give up. True: the user's changes; `halfMade`: the rest of an incomplete change; `unanswered`: a
 * change that got no answer.
 */
export type Unsaved = boolean | 'halfMade' | 'unanswered';

const questionFor = (unsaved?: Unsaved) => {
  if (unsaved === 'halfMade')
    return { title: I18n.t('components.leaveHalfway'), message: I18n.t('components.halfway') };
  if (unsaved === 'unanswered')
    return { title: I18n.t('components.leaveHalfway'), message: I18n.t('common.notSeenYet') };
  return { title: words('notSaved'), message: words('notSavedNote') };
};

/** Asks before the user's changes are lost. */
export const askToLeave = (onLeave: () => void, unsaved?: Unsaved): number =>
  askBefore({ ...questionFor(unsaved), act: words('leave') }, onLeave);

/** Asks before the user leaves a form with changes. Returns `onBack` for the header, or undefined without changes. */
export const useWayBack = (route: { key: string }, isChanged: Unsaved, leave = () => back(route)) => {
  const questionKey = useRef(0);
  const ask = (onLeave: () => void) => {
    questionKey.current = askToLeave(onLeave, isChanged === true ? leftoverOf(route.key) : isChanged);
  };
  useEffect(() => {
    // The save may succeed before the user answers.
    if (isChanged) return () => overlays.close(questionKey.current);
  }, [isChanged]);
  const onBack = isChanged ? () => ask(leave) : undefined;
  useBackButton(onBack ?? leave);
  useUnsaved(route.key, isChanged ? ask : undefined);
  return onBack;
};
