import { useEffect, useRef } from 'react';
import { askBefore } from '#/components/overlay/askBefore';
import { leftAt } from '#/core/changes/useWrite';
import { back, useBackButton, useUnsaved } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

const words = (key: string) => I18n.t(`makeSchemes.${key}`);

/**
 * What leaving would give up: nothing, what the user changed, the rest of a change that has broken off, or what may have been made since no
 * answer came.
 */
export type Unsaved = boolean | 'halfMade' | 'unanswered';

const questionFor = (unsaved?: Unsaved) => {
  if (unsaved === 'halfMade')
    return { title: I18n.t('components.leaveHalfway'), message: I18n.t('components.halfway') };
  if (unsaved === 'unanswered')
    return { title: I18n.t('components.leaveHalfway'), message: I18n.t('common.notSeenYet') };
  return { title: words('notSaved'), message: words('notSavedNote') };
};

/** Asks before what the user changed is given up. */
export const askToLeave = (then: () => void, unsaved?: Unsaved): number =>
  askBefore({ ...questionFor(unsaved), act: words('leave') }, then);

/** What the user changed is given up only when he says so. Gives the header's way back, where it isn't the usual one. */
export const useWayBack = (route: { key: string }, isChanged: Unsaved, leave = () => back(route)) => {
  const asked = useRef(0);
  const ask = (then: () => void) => {
    asked.current = askToLeave(then, isChanged === true ? leftAt(route.key) : isChanged);
  };
  useEffect(() => {
    // A save that was under way may have succeeded before he answers.
    if (isChanged) return () => overlays.close(asked.current);
  }, [isChanged]);
  const onBack = isChanged ? () => ask(leave) : undefined;
  useBackButton(onBack ?? leave);
  useUnsaved(route.key, isChanged ? ask : undefined);
  return onBack;
};
