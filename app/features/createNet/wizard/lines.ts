import { isKumaKov } from '#/model/catalog/deviceKinds';
import type { NetworkData } from '#/model/create/types';
import type { WanConfig, WanRouteLine, WanRouteOption } from '#/model/wan/WanConfig';

/** The network's Internet lines. */
export type Lines = {
  /** The device at the exit is a command-line router: each of its ports is a line of its own, switched on or off. */
  isRouter: boolean;
  options: WanRouteOption[];
  /** By the lines' names, as they were entered. */
  entered: Record<string, WanConfig>;
};

const dhcp = (): WanConfig => ({ proto: 'dhcp' });

/** Returns a line's initial form. */
const lineFormOf = (config: WanConfig = {}): WanConfig => ({
  ...config,
  user: config.user ?? config.username,
  vlanTagging: config.tag === '1',
  vlanId: `${config.vlanid ?? ''}`,
  proto: config.proto === 'pppoe' || config.proto === 'static' ? config.proto : 'dhcp',
});

export const linesInUse = ({ isRouter, options }: Pick<Lines, 'isRouter' | 'options'>): string[] => {
  const option = options.find(({ expand }) => expand) ?? options[0];
  return (option?.wan ?? []).filter(({ expand }) => !isRouter || expand).map(({ name }) => name);
};

/** Switches a router's ports on or off as the user entered them. A single port has no switch, and is always on. */
const switchAsEntered = (ports: WanRouteLine[], entered: Lines['entered']) => {
  for (const port of ports) {
    const line = entered[port.name];
    if (ports.length === 1) port.expand = true;
    else if (line) port.expand = line.proto !== 'none';
  }
};

/**
 * Returns the Internet lines that the form shows first: as the user entered them for an attempt that broke off, or else
 * as the devices have them now, since the lines may be working already. `expand` marks the option that is chosen and,
 * on a router, each port that is switched on. `isFromAfar`: the phone reaches the devices through these lines, so
 * nothing counts as entered until the user changes it.
 */
export const firstLines = ({ routeDevice, wan, networkToJoin }: NetworkData, isFromAfar = false): Lines => {
  const isRouter = isKumaKov(routeDevice?.productClass, routeDevice?.softwareVersion);
  if (isFromAfar) {
    const remoteLines = (wan?.wanConfig ?? []).map((config, index) => ({ name: config.wanName ?? '', index, config }));
    return { isRouter, options: [{ wan: remoteLines, expand: true }], entered: {} };
  }
  const currentConfigs = wan?.wanConfig ?? [];
  const entered = structuredClone(networkToJoin?.enteredLines ?? {});
  const lineCount = Object.keys(entered).length || currentConfigs.length;
  const allOptions = structuredClone(wan?.wanRouteList ?? []);
  // A gateway has an option for each number of lines.
  const chosenOption =
    (!isRouter && allOptions.find((option) => option.wan.length === lineCount)) ||
    allOptions.find(({ expand }) => expand) ||
    allOptions[0];
  const options = allOptions.map((option) => ({ ...option, expand: option === chosenOption }));
  if (isRouter) switchAsEntered(chosenOption?.wan ?? [], entered);
  for (const name of linesInUse({ isRouter, options })) {
    const config = currentConfigs.find(({ wanName }) => wanName === name);
    entered[name] ??= config ? lineFormOf(config) : dhcp();
  }
  return { isRouter, options, entered };
};

/** Uses as many lines as the option at `index` has. All start with DHCP. */
const chooseCount = (lines: Lines, index: number): Lines => {
  const chosenOption = lines.options[index];
  if (chosenOption?.expand) return lines;
  const entered: Lines['entered'] = {};
  for (const { name } of chosenOption?.wan ?? []) entered[name] = dhcp();
  return {
    ...lines,
    options: lines.options.map((option) => ({ ...option, expand: option === chosenOption })),
    entered,
  };
};

/** Switches a router's port on or off. */
const switchPort = (lines: Lines, index: number): Lines => {
  const [option] = lines.options;
  const port = option?.wan[index];
  if (!option || !port) return lines;
  const wan = option.wan.map((otherPort) => (otherPort === port ? { ...port, expand: !port.expand } : otherPort));
  const config = port.expand ? { ...port.config, proto: 'none' } : lineFormOf(port.config);
  return { ...lines, options: [{ ...option, wan }], entered: { ...lines.entered, [port.name]: config } };
};

/** Returns the lines after the user has chosen how many are used or, on a router, has switched a port on or off. */
export const chooseLine = (lines: Lines, index: number): Lines =>
  lines.isRouter ? switchPort(lines, index) : chooseCount(lines, index);
