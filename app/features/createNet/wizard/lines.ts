import { isKumaKov } from '#/model/catalog/deviceKinds';
import type { NetworkData } from '#/model/create/types';
import type { WanConfig, WanRouteOption } from '#/model/wan/WanConfig';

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

/**
 * Returns the lines as they are, since they may be working already. From afar, the devices are reached through them, so
 * nothing counts as entered until the user changes it.
 */
export const firstLines = ({ routeDevice, wan }: NetworkData, isFromAfar = false): Lines => {
  const isRouter = isKumaKov(routeDevice?.productClass, routeDevice?.softwareVersion);
  if (isFromAfar) {
    const remoteLines = (wan?.wanConfig ?? []).map((config, index) => ({ name: config.wanName ?? '', index, config }));
    return { isRouter, options: [{ wan: remoteLines, expand: true }], entered: {} };
  }
  const set = wan?.wanConfig ?? [];
  const allRoutes = structuredClone(wan?.wanRouteList ?? []);
  const chosenRoute =
    (!isRouter && allRoutes.find((option) => option.wan.length === set.length)) ||
    allRoutes.find(({ expand }) => expand) ||
    allRoutes[0];
  const options = allRoutes.map((option) => ({ ...option, expand: option === chosenRoute }));
  // A router with a single port has no switch for it.
  const [only, ...more] = chosenRoute?.wan ?? [];
  if (isRouter && only && !more.length) only.expand = true;
  const configOf = (name: string) => set.find(({ wanName }) => wanName === name);
  const entered = linesInUse({ isRouter, options }).map((name) => {
    const config = configOf(name);
    return [name, config ? lineFormOf(config) : dhcp()];
  });
  return { isRouter, options, entered: Object.fromEntries(entered) };
};

/** Chooses how many lines are used. On a router, switches one port on or off. */
export const chooseLine = ({ isRouter, options, entered }: Lines, index: number): Lines => {
  if (!isRouter) {
    if (options[index]?.expand) return { isRouter, options, entered };
    const chosen = options.map((option, i) => ({ ...option, expand: i === index }));
    return {
      isRouter,
      options: chosen,
      entered: Object.fromEntries((options[index]?.wan ?? []).map(({ name }) => [name, dhcp()])),
    };
  }
  const [option] = options;
  const line = option?.wan[index];
  if (!option || !line) return { isRouter, options, entered };
  const wan = option.wan.map((otherLine, i) => (i === index ? { ...otherLine, expand: !otherLine.expand } : otherLine));
  const config = line.expand ? { ...line.config, proto: 'none' } : lineFormOf(line.config);
  return { isRouter, options: [{ ...option, wan }], entered: { ...entered, [line.name]: config } };
};
