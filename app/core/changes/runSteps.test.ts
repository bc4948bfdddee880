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
  const storedNames: string[] = [];
  const writes: string[] = [];
  const faults: Record<string, 'refused' | 'lost' | 'cut'> = {};
  const writeOf = (name: string, isThere: boolean) => async () => {
    const id = `${isThere ? '+' : '-'}${name}`;
    writes.push(id);
    const fault = faults[id];
    delete faults[id];
    if (fault === 'refused') throw new Refused('no');
    if (fault === 'cut') throw new Unanswered('no answer');
    if (isThere) storedNames.push(name);
    else storedNames.splice(storedNames.indexOf(name), 1);
    if (fault === 'lost') throw new Unanswered('no answer');
  };
  const stepAdding = (name: string): Step => ({
    run: writeOf(name, true),
    isDone: async () => storedNames.includes(name),
    undo: { run: writeOf(name, false) },
  });
  return { storedNames, writes, faults, stepAdding };
};

const runChange = (progress: ChangeProgress, names: string[], steps: Step[]) =>
  runSteps(progress, names, async () => steps);

test('a change continues where it stopped, and finished steps are not checked again', async () => {
  const { storedNames, writes, faults, stepAdding } = newWorld();
  const [progress, steps] = [{}, ['vlan', 'wifi', 'limit'].map((name) => stepAdding(name))];
  Object.assign(faults, { '+vlan': 'lost', '+wifi': 'refused' });
  await expect(runChange(progress, ['a'], steps)).rejects.toThrow('no');
  // Another user has deleted everything since.
  storedNames.length = 0;
  await runSteps(progress, ['a'], async () => {
    throw new Error('settled twice');
  });
  expect(writes).toEqual(['+vlan', '+wifi', '+wifi', '+limit']);
  expect(storedNames).toEqual(['wifi', 'limit']);
});

test('when the user wants something else, the first attempt is undone, also a step that got no answer', async () => {
  const { storedNames, writes, faults, stepAdding } = newWorld();
  const progress = {};
  let isReadable = false;
  const addWifi = stepAdding('wifi');
  const step = { ...addWifi, isDone: async () => (isReadable ? !!(await addWifi.isDone?.()) : Promise.reject()) };
  faults['+wifi'] = 'lost';
  await expect(runChange(progress, ['a'], [stepAdding('vlan'), step])).rejects.toThrow(Unanswered);
  isReadable = true;
  await runChange(progress, ['b'], [stepAdding('other')]);
  expect(writes.slice(2)).toEqual(['-wifi', '-vlan', '+other']);
  expect(storedNames).toEqual(['other']);
});
