import { changesOf, formOf, mergeForm, type PortForm } from '#/model/switch/portForm';
import { demandVlans, readPort } from '#/model/switch/readPort';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';
import type { SwitchPort } from '#/services/switch/SwitchPort';

/** What may be written, or not, counts as changed whatever is wanted of it. */
const withoutTouched = (before: PortForm, after: PortForm): PortForm => {
  const { enable, poe, rate, vlan } = changesOf(before, after);
  const touched = {
    ...(enable && { enable: undefined }),
    ...(poe && { poe: undefined }),
    ...(rate && { speed: undefined, duplex: undefined }),
    ...(vlan && { isTrunk: undefined, vlan: undefined, permitted: undefined }),
  };
  return { ...before, ...touched } as PortForm;
};

/** A write that failed may have done some of it: what the port is set to now, and the form on top of that. */
export const formAfterFailure = async (
  device: SwitchTarget,
  port: SwitchPort,
  before: PortForm,
  after: PortForm,
): Promise<{ before: PortForm; after: PortForm }> => {
  try {
    const now = formOf(demandVlans(await readPort(device, port)));
    return { before: now, after: mergeForm(before, after, now) };
  } catch {
    return { before: withoutTouched(before, after), after };
  }
};
