import type { Simulator } from '../../../simulator/start';
import type { World } from '../../../simulator/world';
import type { Surroundings } from './newWorld';
import type { Answers } from './user';

export type Sim = Simulator;

/** What a button does. It fails, or gives `success: false`, when the user is told of a failure. */
export type Button = () => Promise<unknown>;

/** A change as a screen makes it. */
export type Change = Answers &
  Surroundings & {
    /** Who is signed in: the installer unless told. */
    account?: string;
    /** Brings the world to where the change begins, reads what its form shows, and gives the form's button. */
    open: (sim: Sim) => Promise<Button>;
    /** A colleague's own change in the meantime, made directly in the world. Nobody may undo it. */
    colleague?: (theirs: World) => unknown;
    /** Also whoever gives up after a failure has the old as long as he hasn't the new. */
    keepsOld?: true;
    /** Orders that leave nothing in the world, such as cutting a port's power: part of a write's name. Each has to arrive once. */
    orders?: RegExp;
    /** What is found and harms nobody: part of what is reported. Say why. */
    harmless?: RegExp;
  };

/** By what the user does. */
export type Changes = Record<string, Change>;
