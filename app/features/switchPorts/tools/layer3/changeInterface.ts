import { renewPorts } from '#/components/switch/switchPage';
import { isConfirmed } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { changeAtSwitch } from '#/model/switch/atSwitch';
import { addOrUpdateL3InterfaceNimbo, deleteL3InterfaceNimbo } from '#/services/switch/cloud/layer3';
import type { RouteAbility, SwitchPort } from '#/services/switch/SwitchPort';
import type { L3InterfaceEntry } from '#/services/switch/webApi/switchCommand';
import { deleteL3Interface, updateL3Interface } from '#/services/switch/webApi/switchReads';
import { entryOf, formOf, type InterfaceForm, interfaceFault, isSaved, isWayIn, mergeForm } from './interfaceForm';
import { isSame, type Layer3Switch, readInterfaces, readLayer3, type ShownInterface, toCloud } from './interfaces';

/** Leaves out what the switch doesn't know. */
const withoutNames = ({ l3Name: _, aggregate: __, ...entry }: L3InterfaceEntry & Partial<ShownInterface>) => entry;

/** The cloud only shows that a port has become a routed one, or no longer is one, after it has read the ports again. */
const renewIfRouted = ({ fromNimbo }: Layer3Switch, { iftype }: L3InterfaceEntry) => {
  if (fromNimbo && iftype === 'route') renewPorts();
};

/**
 * What became of a change. `leavesAddress`: on site, it removes the address at which the switch was asked, so its
 * answer gets lost.
 */
export type ChangeResult = { leavesAddress: boolean };

/**
 * Adds an interface to the switch, or puts it in the place of `oldEntry`, through the cloud (`fromNimbo`) or on site.
 * Returns with `leavesAddress` whether the switch lost the address at which it was reached on site. Throws if the
 * change fails.
 */
export const saveInterface = async (
  device: Layer3Switch,
  newEntry: L3InterfaceEntry,
  oldEntry?: L3InterfaceEntry,
): Promise<ChangeResult> => {
  const { item, fromNimbo } = device;
  const leavesAddress = !fromNimbo && !!oldEntry && isWayIn(oldEntry, item.ip) && !isWayIn(newEntry, item.ip);
  const change = changeAtSwitch(
    device,
    () => addOrUpdateL3InterfaceNimbo(item.serialNumber, toCloud(newEntry)),
    (ip, login) => updateL3Interface(ip, login, withoutNames(newEntry)),
    leavesAddress ? undefined : async () => isSaved(formOf(newEntry), await readInterfaces(device)),
  );
  // Without its address, the switch can't answer: that is no failure.
  await (leavesAddress ? isConfirmed(change) : change);
  renewIfRouted(device, newEntry);
  return { leavesAddress };
};

/**
 * Deletes an interface from the switch, through the cloud (`fromNimbo`) or on site. Returns with `leavesAddress`
 * whether the switch lost the address at which it was reached on site. Throws if the change fails.
 */
export const removeInterface = async (device: Layer3Switch, entry: L3InterfaceEntry): Promise<ChangeResult> => {
  const { item, fromNimbo } = device;
  const leavesAddress = !fromNimbo && isWayIn(entry, item.ip);
  const isRemoved = async () => !(await readInterfaces(device)).some((otherEntry) => isSame(otherEntry, entry));
  const change = changeAtSwitch(
    device,
    () => deleteL3InterfaceNimbo(item.serialNumber, entry.id ?? ''),
    (ip, login) => deleteL3Interface(ip, login, { ...withoutNames(entry), secondary_ip: [] }),
    leavesAddress ? undefined : isRemoved,
  );
  // Without its address, the switch can't answer: that is no failure.
  await (leavesAddress ? isConfirmed(change) : change);
  renewIfRouted(device, entry);
  return { leavesAddress };
};

/**
 * Adds the form's interface to the switch, or changes `openedEntry`, for which the form was opened. Keeps what another
 * user has changed of it meanwhile. Throws if it was deleted, or if the new settings conflict with other interfaces.
 * `isRepeated`: an earlier save may have arrived. Then the interface gets the whole form, and none is added twice.
 */
export const storeInterface = async (
  device: Layer3Switch & { routeAbility?: RouteAbility },
  ports: SwitchPort[],
  form: InterfaceForm,
  openedEntry?: L3InterfaceEntry,
  isRepeated = false,
): Promise<ChangeResult> => {
  const { l3ConfigList: currentEntries } = await readLayer3(device, ports);
  const changedEntry = openedEntry ?? (isRepeated ? entryOf(form) : undefined);
  const oldEntry = changedEntry && currentEntries.find((entry) => isSame(entry, changedEntry));
  if (openedEntry && !oldEntry) throw new Error(I18n.t('switch.l3Gone'));
  const otherEntries = currentEntries.filter((entry) => entry !== oldEntry);
  const total = device.routeAbility?.intfNum ?? Number.POSITIVE_INFINITY;
  if (!oldEntry && otherEntries.length >= total) throw new Error(I18n.t('switch.l3NumberLimitTips', { total }));

  const newForm = oldEntry && !isRepeated ? mergeForm(formOf(openedEntry), form, formOf(oldEntry)) : form;
  const fault = interfaceFault(newForm, otherEntries, device.routeAbility);
  if (fault) throw new Error(fault);
  return saveInterface(device, entryOf(newForm, oldEntry), oldEntry);
};
