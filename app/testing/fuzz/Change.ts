import type { Edition } from '#/core/settings';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Simulator, SimulatorOptions } from '../../../simulator/start';
import type { World } from '../../../simulator/world';

/** In Mbps: a limit that all clients share, or with `isSure` a guarantee. */
export type Rates = [down: number, up: number, isSure?: true];

/** A form that the user has filled in, and its button. Wi-Fis and wired networks are given by their names. */
export type UserAction = {
  /** Describes the change in the report. */
  description: string;
  /** The Wi-Fis, wired networks, switches and ports that change. All others have to stay as they are. */
  about: string[];
  /** Changes settings of these Wi-Fis that the project's page doesn't show. */
  isThorough?: true;
  /** The Wi-Fi may have been deleted and added again. What the project's page doesn't show is then as at a new one. */
  isRemade?: true;
  /** After a failure, the user restores the old values. */
  isBack?: true;
  /** VLANs whose addresses the user changes on purpose. */
  moves?: number[];
  /** VLANs that get more or fewer addresses, but begin with the same one. */
  resizes?: number[];
  /** The project's new type. */
  purpose?: string;
  /** The form says which networks lose a port. */
  takesPorts?: true;
  /** The limits that the user sets; undefined removes one. */
  limits?: Record<string, Rates | undefined>;
  /** The form covers all networks. While limits are off, it shows none, so setting one removes the earlier ones. */
  isPlan?: boolean;
  /** The form says that the other networks of the VLAN lose their limits. */
  isForAll?: boolean;
  /** Old names and their new ones. */
  renamed?: Record<string, string>;
  /** Switches all limits on or off. */
  isLimiting?: boolean;
  /** The page warns that switches may block the VLAN: the cloud configures them, and may not know the VLAN yet. */
  isWarned?: boolean;
  /** Changes which Internet lines and applications networks may use. */
  isRuling?: true;
  /** VLANs that the user removes from a switch. */
  cutsOff?: number[];
  /** The cloud may refuse it, because the form doesn't check everything. */
  isDoubtful?: true;
  /** What the button does. After a failure it can be pressed again. */
  save: () => Promise<unknown>;
  /** What the page does by itself after a success. */
  afterwards?: () => Promise<unknown>;
  /** Fills in the same form differently after a failure. */
  otherwise?: () => Promise<UserAction | undefined>;
};

export type Context = {
  sim: Simulator;
  network: NetworkRecord;
  /** Returns a random option. Put the simplest first: the seed 0 always picks it. */
  pick: <T>(options: T[]) => T;
};

/** Opens a form and fills it in. Returns undefined if there is nothing to change, or if the form rejects the values. */
export type Change = (context: Context) => Promise<UserAction | undefined>;

/** Fills in a form that stays open after a failure. `wish` is then called again. */
export const inForm = async (wish: () => Promise<UserAction | undefined>): Promise<UserAction | undefined> => {
  const action = await wish();
  return action && { ...action, otherwise: () => inForm(wish) };
};

/** The keys are used in `ONLY='…'`, so they never change. */
export type Changes = Record<string, Change>;

export type StartingPoint = {
  lnid: string;
  /** The Wi-Fi that the phone has joined. */
  wifi: string;
  site?: SimulatorOptions['site'];
  edition?: Edition;
  account?: string;
  /** Changes the simulated world before the first step. */
  begin?: (world: World) => void;
  changes: Changes;
};
