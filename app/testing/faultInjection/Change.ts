import type { Simulator } from '../../../simulator/start';
import type { World } from '../../../simulator/world';
import type { Surroundings } from './newWorld';
import type { Answers } from './user';

export type Sim = Simulator;

/** What a button does. Throws or returns `success: false` if the user reads of a failure. */
export type Button = () => Promise<unknown>;

/** A change as a screen makes it. */
export type Change = Answers &
  Surroundings & {
    /** The account that is signed in. By default the installer's. */
    account?: string;
    /** Prepares the world, reads what the form shows, and returns the form's button. */
    open: (sim: Sim) => Promise<Button>;
    /** A colleague's change in the meantime, made directly in the world. It has to stay. */
    colleague?: (theirs: World) => unknown;
    /** After each failure, either the old settings or the new ones have to be there, as the user may give up. */
    keepsOld?: true;
    /**
     * Matches the names of writes that leave no trace, such as cutting a port's power. Each has to arrive as often as
     * undisturbed.
     */
    orders?: RegExp;
    /** Matches reported faults that do no harm. Say why. */
    harmless?: RegExp;
  };

/** The keys name the tests: they say what the user does. */
export type Changes = Record<string, Change>;
