import { Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from '#/core/changes/runSteps';

const mockClock = { now: 0 };
jest.mock('#/core/helpers/time', () => ({
  commonDelay: async (ms: number) => {
    mockClock.now += ms;
  },
}));
beforeAll(() => void jest.spyOn(Date, 'now').mockImplementation(() => mockClock.now));

/** A list of names. Writes fail once, as `faults` says. */
const newWorld = () => {
  const there: string[] = [];
  const sent: string[] = [];
  const faults: Record<string, 'refused' | 'lost' | 'cut'> = {};
  const put = (name: string, isThere: boolean) => async () => {
    const id = `${isThere ? '+' : '-'}${name}`;
    sent.push(id);
    const fault = faults[id];
    delete faults[id];
    if (fault === 'refused') throw new Refused('no');
    if (fault === 'cut') throw new Unanswered('no answer');
    if (isThere) there.push(name);
    else there.splice(there.indexOf(name), 1);
    if (fault === 'lost') throw new Unanswered('no answer');
  };
  const adding = (name: string, isSeen = true): Step => ({
    run: put(name, true),
    isDone: async () => {
      if (!isSeen) throw new Error('nobody can look');
      return there.includes(name);
    },
    undo: { run: put(name, false) },
  });
  return { there, sent, faults, adding };
};

const make = (progress: ChangeProgress, names: string[], steps: Step[]) => runSteps(progress, names, async () => steps);

test('a change continues where it stopped, and finished steps are not checked again', async () => {
  const { there, sent, faults, adding } = newWorld();
  const [begun, steps] = [{}, ['vlan', 'wifi', 'limit'].map((name) => adding(name))];
  Object.assign(faults, { '+vlan': 'lost', '+wifi': 'refused' });
  await expect(make(begun, ['a'], steps)).rejects.toThrow('no');
  // Another user has deleted everything since.
  there.length = 0;
  await runSteps(begun, ['a'], async () => {
    throw new Error('settled twice');
  });
  expect(sent).toEqual(['+vlan', '+wifi', '+wifi', '+limit']);
  expect(there).toEqual(['wifi', 'limit']);
});

test('when the user wants something else, the first attempt is undone, also a step that got no answer', async () => {
  const { there, sent, faults, adding } = newWorld();
  const begun = {};
  const isSeen = { now: false };
  const unseen = adding('wifi');
  const step = { ...unseen, isDone: async () => (isSeen.now ? !!(await unseen.isDone?.()) : Promise.reject()) };
  faults['+wifi'] = 'lost';
  await expect(make(begun, ['a'], [adding('vlan'), step])).rejects.toThrow(Unanswered);
  isSeen.now = true;
  await make(begun, ['b'], [adding('other')]);
  expect(sent.slice(2)).toEqual(['-wifi', '-vlan', '+other']);
  expect(there).toEqual(['other']);
});
