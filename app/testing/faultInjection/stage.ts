import type { Asked, Fault } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import type { CloudResult } from '#/services/cloud/cloudCall';
import type { Button, Change } from './Change';
import { takeNewPhone } from './newPhone';
import { isAboutPhone, useNewWorld } from './newWorld';
import { withoutPauses } from './time';
import { answerDialogs } from './user';
import { comparedWith, textOf, WORLD_START_MS } from './worldState';

const REST_AFTER_PRESS_MS = 60000;
const WORLD_AGE_MS = 60000;

type Command = { method?: string; params?: { module?: string; params?: Command[] } };

/** What the devices are told, directly or through the cloud: "devConfig.set wireless", "dev_config set wireless". */
const commandsIn = (data: Record<string, unknown>): string[] => {
  const { method, params } = data as Command;
  const commands = Array.isArray(params?.params) ? params.params : [{ method, params }];
  const lines = [data.commands ?? data.command ?? []].flat().map(String);
  return [
    ...commands.flatMap((one) => (one.params?.module ? `${one.method} ${one.params.module}` : [])),
    ...lines.map((line) => line.replace(/^(\w+ \w+) (?:-m|--module) "?(\w+).*/s, '$1 $2')),
  ];
};

/** A request has the same name in each try. */
export const nameOf = ({ method, route, data }: Asked): string =>
  commandsIn(data).join(', ') || `${method} ${route.replace(/\?(?!a=).*/, '')}`;

/** Whoever reads may make the world keep what it answers: that is no write. */
export const isReading = (asked: Asked): boolean =>
  nameOf(asked)
    .split(', ')
    .every((name) => /^GET |^\w+[. ]get |getStatus/.test(name));

/** What the user reads of a failure; nothing after a success. */
const saidBy = async (work: Promise<unknown>): Promise<string> => {
  const { success, msg, message }: Partial<CloudResult & Error> = await work.then(
    (reply) => ({ ...(reply as CloudResult | undefined) }),
    ({ message }: Error) => ({ success: false, message }),
  );
  return success === false ? message || msg || 'a failure without words' : '';
};

/** Where a change is made again and again, each time by a new phone in a new world. */
export const useStage = () => {
  const { sim, line, beginWorld } = useNewWorld();
  let change: Change;
  /** Those that have reached the world. */
  let orders: string[] = [];
  let compared = comparedWith('');

  /** Has every request of the phone pass by `fault`. */
  const disturb = (fault: (asked: Asked) => Fault | undefined) => {
    line.fault = (asked) => {
      const given = isAboutPhone(asked) ? undefined : fault(asked);
      const isThrough = !given || given === 'lost' || typeof given === 'function';
      if (isThrough && change.orders?.test(nameOf(asked))) orders.push(nameOf(asked));
      return given;
    };
  };

  const patiently = <T>(work: Promise<T>) => withoutPauses(work, () => answerDialogs(change));

  return {
    sim,
    disturb,
    /** Changes with everything that is written. */
    trace: () => `${sim.world.jobs.size} ${textOf(sim.world, orders)}`,
    /** What the world holds now, for `differences`. */
    state: () => compared(textOf(sim.world, orders)),

    /** Opens the form. Nothing is disturbed until its button is pressed. */
    open: async (next: Change): Promise<Button> => {
      change = next;
      orders = [];
      const world = await beginWorld(change);
      compared = comparedWith(textOf(world));
      // What happens from now on has other times than what was there before.
      jest.setSystemTime(WORLD_START_MS + WORLD_AGE_MS);
      const opened = async () => {
        await takeNewPhone();
        await signIn(change.account);
        return change.open(sim);
      };
      return patiently(opened());
    },

    /** Gives what the user reads of a failure. Then the line works again, and the world comes to rest. */
    press: async (button: Button): Promise<string> => {
      const said = await patiently(saidBy(button()));
      disturb(() => undefined);
      await patiently(new Promise((resolve) => setTimeout(resolve, REST_AFTER_PRESS_MS)));
      return said;
    },
  };
};
