import { changesOf, formOf, mergeForm, type PortForm } from '#/model/switch/portForm';
import { demandVlans, readPort } from '#/model/switch/readPort';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';
import type { SwitchPort } from '#/services/switch/SwitchPort';

/**
 * Clears the changed fields in `before`: they may have been written, so the next save has to send them, whatever their
 * value.
 */
export const withoutChangedFields = (before: PortForm, after: PortForm): PortForm => {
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
