import { NothingSent, Unanswered } from '#/core/changes/ensureSuccess';
import { changesOf, formOf, mergeForm, type PortForm } from '#/model/switch/portForm';
import { demandVlans, readPort } from '#/model/switch/readPort';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';
import type { SwitchPort } from '#/services/switch/SwitchPort';

/**
 * Clears the changed fields in `before`: they may have been written, so the next save has to send them, whatever their
 * value.
 */
const withoutChangedFields = (before: PortForm, after: PortForm): PortForm => {
  const { enable, poe, rate, vlan } = changesOf(before, after);
  const clearedFields = {
    ...(enable && { enable: undefined }),
    ...(poe && { poe: undefined }),
    ...(rate && { speed: undefined, duplex: undefined }),
    ...(vlan && { isTrunk: undefined, vlan: undefined, permitted: undefined }),
  };
  return { ...before, ...clearedFields } as PortForm;
};

/**
 * Returns the form with which the next save is compared after the switch didn't answer: `before` if nothing was sent,
 * so that what other users change meanwhile stays.
 */
export const beforeNextSave = (before: PortForm, after: PortForm, error: unknown): PortForm => {
  // Each kind of setting has a request of its own. If the phone has left the Wi-Fi before the last one, the others may
  // have arrived.
  const isSingleChange = Object.values(changesOf(before, after)).filter(Boolean).length === 1;
  const isUnsent = error instanceof NothingSent || (isSingleChange && !(error instanceof Unanswered));
  return isUnsent ? before : withoutChangedFields(before, after);
};

/**
 * A failed write may have changed some of the settings. Returns the present ones, and the user's form on top of them.
 */
export const formAfterFailure = async (
  device: SwitchTarget,
  port: SwitchPort,
  before: PortForm,
  after: PortForm,
): Promise<{ before: PortForm; after: PortForm }> => {
  try {
    const currentForm = formOf(demandVlans(await readPort(device, port)));
    return { before: currentForm, after: mergeForm(before, after, currentForm) };
  } catch {
    return { before: withoutChangedFields(before, after), after };
  }
};
