import { HalfMade, Unanswered } from '#/core/changes/ensureSuccess';
import { changesOf, type PortForm } from '#/model/switch/portForm';

/**
 * Returns the form with which the next save is compared after one has failed. Fields that may have been written are
 * cleared in it: the next save has to send them, whatever their value.
 */
export const beforeNextSave = (before: PortForm, after: PortForm, error: unknown): PortForm => {
  const mayHaveArrived = error instanceof Unanswered || error instanceof HalfMade;
  if (!mayHaveArrived) return before;
  const { enable, poe, rate, vlan } = changesOf(before, after);
  const clearedFields = {
    ...(enable && { enable: undefined }),
    ...(poe && { poe: undefined }),
    ...(rate && { speed: undefined, duplex: undefined }),
    ...(vlan && { isTrunk: undefined, vlan: undefined, permitted: undefined }),
  };
  return { ...before, ...clearedFields } as PortForm;
};
