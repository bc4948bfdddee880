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

const withoutShown = ({ l3Name: _, aggregate: __, ...entry }: L3InterfaceEntry & Partial<ShownInterface>) => entry;

/** The cloud only shows that a port has become a routed one, or no longer is one, after it has read the ports again. */
const renewIfRouted = ({ fromNimbo }: Layer3Switch, { iftype }: L3InterfaceEntry) => {
  if (fromNimbo && iftype === 'route') renewPorts();
};

/** `leavesAddress`: on site, the change removes the address at which the switch was asked, so its answer gets lost. */
export type Change = { leavesAddress: boolean };

export const saveInterface = async (
  device: Layer3Switch,
  entry: L3InterfaceEntry,
  knownLayer3Interface?: L3InterfaceEntry,
): Promise<Change> => {
  const { item, fromNimbo } = device;
  const leavesAddress =
    !fromNimbo && !!knownLayer3Interface && isWayIn(knownLayer3Interface, item.ip) && !isWayIn(entry, item.ip);
  const change = changeAtSwitch(
    device,
    () => addOrUpdateL3InterfaceNimbo(item.serialNumber, toCloud(entry)),
    (ip, login) => updateL3Interface(ip, login, withoutShown(entry)),
    leavesAddress ? undefined : async () => isSaved(formOf(entry), await readInterfaces(device)),
  );
  await (leavesAddress ? isConfirmed(change) : change);
  renewIfRouted(device, entry);
  return { leavesAddress };
};

export const removeInterface = async (device: Layer3Switch, entry: L3InterfaceEntry): Promise<Change> => {
  const { item, fromNimbo } = device;
  const leavesAddress = !fromNimbo && isWayIn(entry, item.ip);
  const gone = { ...withoutShown(entry), secondary_ip: [] };
  const change = changeAtSwitch(
    device,
    () => deleteL3InterfaceNimbo(item.serialNumber, entry.id ?? ''),
    (ip, login) => deleteL3Interface(ip, login, gone),
    leavesAddress
      ? undefined
      : async () => !(await readInterfaces(device)).some((layer3Interface) => isSame(layer3Interface, entry)),
  );
  await (leavesAddress ? isConfirmed(change) : change);
  renewIfRouted(device, entry);
  return { leavesAddress };
};

/**
 * Adds the form's interface, or changes `opened`, on top of what another user has changed meanwhile. `tried`: what the form has
 * sent so far, which may be stored even if no answer came.
 */
export const storeInterface = async (
  device: Layer3Switch & { routeAbility?: RouteAbility },
  ports: SwitchPort[],
  form: InterfaceForm,
  opened?: L3InterfaceEntry,
  tried: InterfaceForm[] = [],
): Promise<Change> => {
  const { routeAbility } = device;
  const { l3ConfigList: currentLayer3Interfaces } = await readLayer3(device, ports);
  // An earlier save has arrived, though its answer got lost.
  if (!opened && isSaved(form, currentLayer3Interfaces)) return { leavesAddress: false };
  const wantedLayer3Interface = entryOf(form);
  const isOwn = (layer3Interface: L3InterfaceEntry) =>
    isSame(layer3Interface, wantedLayer3Interface) && tried.some((sentForm) => isSaved(sentForm, [layer3Interface]));
  const knownLayer3Interface = currentLayer3Interfaces.find((layer3Interface) =>
    opened ? isSame(layer3Interface, opened) : isOwn(layer3Interface),
  );
  if (opened && !knownLayer3Interface) throw new Error(I18n.t('switch.l3Gone'));
  const otherLayer3Interfaces = currentLayer3Interfaces.filter(
    (layer3Interface) => layer3Interface !== knownLayer3Interface,
  );
  const total = routeAbility?.intfNum ?? Number.POSITIVE_INFINITY;
  if (!knownLayer3Interface && otherLayer3Interfaces.length >= total)
    throw new Error(I18n.t('switch.l3NumberLimitTips', { total }));
  const merged = knownLayer3Interface
    ? [formOf(opened), ...tried].reduce(
        (nextForm, before) => mergeForm(before, form, nextForm),
        formOf(knownLayer3Interface),
      )
    : form;
  const fault = interfaceFault(merged, otherLayer3Interfaces, routeAbility);
  if (fault) throw new Error(fault);
  tried.push(formOf(entryOf(form)));
  return saveInterface(device, entryOf(merged, knownLayer3Interface), knownLayer3Interface);
};
