import type { Fault, SentRequest } from '#/model/faultyLine.fixture';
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

/**
 * Returns a request's commands to devices, such as "devConfig.set wireless", or "dev_config set wireless" through the
 * cloud.
 */
const commandsIn = (data: Record<string, unknown>): string[] => {
  const { method, params } = data as Command;
  const commands = Array.isArray(params?.params) ? params.params : [{ method, params }];
  const lines = [data.commands ?? data.command ?? []].flat().map(String);
  return [
    ...commands.flatMap((command) => (command.params?.module ? `${command.method} ${command.params.module}` : [])),
    ...lines.map((line) => line.replace(/^(\w+ \w+) (?:-m|--module) "?(\w+).*/s, '$1 $2')),
  ];
};

/** Returns the name of a request, which is the same in each try: without the key that each login draws anew. */
export const nameOf = ({ method, route, data }: SentRequest): string =>
  commandsIn(data).join(', ') || `${method} ${route.replace(/\?(?!a=).*/, '').replace(/\/key\/\w+/, '/key')}`;

/** Tells whether a request only reads, even if the simulator then stores what it answers. */
export const isReading = (request: SentRequest): boolean =>
  nameOf(request)
    .split(', ')
    .every((name) => /^GET |^\w+[. ]get |getStatus/.test(name));

/** Returns the error message that the user reads, or '' after a success. */
const messageOf = async (work: Promise<unknown>): Promise<string> => {
  const { success, msg, message }: Partial<CloudResult & Error> = await work.then(
    (reply) => ({ ...(reply as CloudResult | undefined) }),
    ({ message }: Error) => ({ success: false, message }),
  );
  return success === false ? message || msg || 'a failure without words' : '';
};

/**
 * Lets a test open a form with a new phone in a new world, press its button while requests fail, and compare the world
 * with an earlier state.
 */
export const useStage = () => {
  const { sim, line, beginWorld } = useNewWorld();
  let change: Change;
  /** The writes without a trace that have reached the world. */
  let orders: string[] = [];
  let compareState = comparedWith('');

  /** Lets `fault` decide what happens to each request of the phone. */
  const disturb = (fault: (request: SentRequest) => Fault | undefined) => {
    line.fault = (request) => {
      const chosenFault = isAboutPhone(request) ? undefined : fault(request);
      const reachesWorld = !chosenFault || chosenFault === 'lost' || typeof chosenFault === 'function';
      if (reachesWorld && change.orders?.test(nameOf(request))) orders.push(nameOf(request));
      return chosenFault;
    };
  };

  const runAndAnswer = <T>(work: Promise<T>) => withoutPauses(work, () => answerDialogs(change));

  return {
    sim,
    disturb,
    /** Returns a text that changes with every write. */
    trace: () => `${sim.world.jobs.size} ${textOf(sim.world, orders)}`,
    /** Returns the state of the world, for `differencesOf`. */
    state: () => compareState(textOf(sim.world, orders)),

    /** Opens the form. Nothing is disturbed until its button is pressed. */
    open: async (newChange: Change): Promise<Button> => {
      change = newChange;
      orders = [];
      const world = await beginWorld(change);
      compareState = comparedWith(textOf(world));
      // From now on, new times differ from those that were there before.
      jest.setSystemTime(WORLD_START_MS + WORLD_AGE_MS);
      const openForm = async () => {
        await takeNewPhone();
        await signIn(change.account);
        return change.open(sim);
      };
      return runAndAnswer(openForm());
    },

    /**
     * Returns the error message, or '' after a success. Then the connection works again, and the world comes to rest.
     */
    press: async (button: Button): Promise<string> => {
      const message = await runAndAnswer(messageOf(button()));
      disturb(() => undefined);
      await runAndAnswer(new Promise((resolve) => setTimeout(resolve, REST_AFTER_PRESS_MS)));
      return message;
    },
  };
};
