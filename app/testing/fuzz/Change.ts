import type { Edition } from '#/core/settings';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Simulator, SimulatorOptions } from '../../../simulator/start';
import type { World } from '../../../simulator/world';

/** In Mbps: what all may have together, or what each is sure of. */
export type Rates = [down: number, up: number, isSure?: true];

/** What the user does with a form that he has filled in. Wi-Fis and networks of cables are known by their names. */
export type UserAction = {
  /** In words, for the report. */
  told: string;
  /** Those that he changes. All others have to stay as they are. */
  about: string[];
  /** He changes more of these Wi-Fis than what the page of their project shows. */
  isThorough?: true;
  /** A Wi-Fi may have gone already that he keeps after all: what no page of its project shows is as at a new one. */
  isRemade?: true;
  /** After a failure he wants all as it was. */
  isBack?: true;
  /** VLANs whose addresses he knowingly changes. */
  moves?: number[];
  /** VLANs that get more addresses or fewer, and no others. */
  resizes?: number[];
  /** What the project is for then. */
  purpose?: string;
  /** Its form says whose port he takes. */
  takesPorts?: true;
  /** The limits that he sets; undefined ends one. */
  limits?: Record<string, Rates | undefined>;
  /** What was limited while limits were off, and is shown without one, has none from now on. */
  isPlan?: boolean;
  /** Its form says that others lose theirs by that. */
  isForAll?: boolean;
  /** Those that get another name. */
  renamed?: Record<string, string>;
  /** Limits end, or hold again, and the page says so. */
  isLimiting?: boolean;
  /** The page says that switches must let its VLAN through: the cloud, which tells them, may not know of it yet. */
  isWarned?: boolean;
  /** He chooses who uses which Internet line or application. */
  isRuling?: true;
  /** VLANs that he takes from a switch. */
  cutsOff?: number[];
  /** Its form leaves it to the cloud whether that goes. */
  isDoubtful?: true;
  /** What the button does. It can be pressed again when it has failed. */
  save: () => Promise<unknown>;
  /** What its page does by itself then. */
  afterwards?: () => Promise<unknown>;
  /** Once it has failed he wants something else, in the same form. */
  otherwise?: () => Promise<UserAction | undefined>;
};

export type Context = {
  sim: Simulator;
  network: NetworkRecord;
  /** One of these, by lot: the first is the simplest. */
  pick: <T>(options: T[]) => T;
};

/** Opens a form, and fills it in. Undefined: there is nothing to do so with, or the form doesn't take it. */
export type Change = (context: Context) => Promise<UserAction | undefined>;

/** A form that stays open when it fails: then `wish` is asked again. */
export const inForm = async (wish: () => Promise<UserAction | undefined>): Promise<UserAction | undefined> => {
  const action = await wish();
  return action && { ...action, otherwise: () => inForm(wish) };
};

/** By short names, which `ONLY` goes by: they stay. */
export type Changes = Record<string, Change>;

export type Place = {
  lnid: string;
  /** The Wi-Fi that the phone has joined. */
  wifi: string;
  site?: SimulatorOptions['site'];
  edition?: Edition;
  account?: string;
  /** What is otherwise there than in the simulated world. */
  begin?: (world: World) => void;
  /** What can be done there. */
  changes: Changes;
};
