import { differencesOf } from './networkState';
import { places } from './places';
import { type Mishap, type Play, type Result, randomNumbers, type Step, usePlays } from './play';

// Several pages write the same settings of gateways, switches and access points. These tests make random changes one
// after the other, and check the rules against the simulated devices after each. In every second play some writes fail,
// and the user saves the same again, or something else. A play that breaks a rule is reduced to the fewest changes that
// still break it.
//
//     SEED=21 STEPS=3000 npx jest app/testing/fuzz      other changes, and more
//     ONLY='office page.guests tools.lan:4711' npx jest …    the changes of one report
//     WITHOUT='^hotel|switch' npx jest …                     without these places and changes
//     MISHAPS=0 npx jest …                                   how many of ten changes fail, in every play

const { SEED = '1', STEPS = '150', ONLY, WITHOUT, MISHAPS } = process.env;

const makePlay = usePlays();

/** Also checks that a change that fails and is saved again has the same result as one that never fails. */
const play = async (one: Play): Promise<Result> => {
  const result = await makePlay(one);
  const isCalm = !one.steps.some(({ mishap }) => mishap) || result.hasOther;
  if (isCalm || result.brokenRules.length) return result;
  const calm = await makePlay({ ...one, steps: one.steps.map((step) => ({ ...step, mishap: undefined })) });
  const what = differencesOf(calm.state, result.state);
  return what.length
    ? { ...result, brokenRules: [{ rule: 'What has broken off leaves nothing behind', what }] }
    : result;
};

/** Each of these broke a rule once. */
const found = [
  'office page.addCables all.delete',
  'office page.addCables all.television',
  'office page.addCables tools.lines',
  'office page.addCables:622221 switch.mode',
  'office page.guests tools.bandwidth',
  'office page.guests tools.deleteWifi',
  'office page.guests tools.wifi:383650',
  'office page.addWifi:622221 page.guests',
  'office-vlans tools.wifi:2 page.wifi',
  'office-vlans page.wifi:2 page.wifi:757002',
  'office all.resize',
  'office tools.apps tools.lan',
  'office tools.wifi:138934 tools.lan:285862',
  'depot programme.route tools.lan',
  'villa page.guests programme.endBandwidth page.guests',
  'office-vlans programme.ranges programme.ranges programme.ranges:636819',
  'hotel tools.wifi:523879',
  'library switch.mode tools.wifi:502864',
  'clinic page.addWifi:112774 tools.lan',
  'office all.resize:0:lost:1:else',
  'depot page.addCables:223753 page.addCables page.wifi:197169:lost:4:else',
  'office-vlans switch.deleteVlan page.wifi:859139:cut:4:again',
  'library plain.addWifi:0:refused:2:again',
  'office-vlans tools.wifi:705316:cut:2:again',
  'office-vlans tools.wifi:303392 page.wifi:991856',
];

const SEEDS_PER_STEP = 5;

/** Finds the shortest play that still breaks the same rule, by leaving out steps and failures. */
const shrink = async (whole: Play, rule: string) => {
  let shortestPlay = whole;
  let result = await play(shortestPlay);
  const keepIfBroken = async (next: Play) => {
    const otherResult = await play(next);
    if (!otherResult.brokenRules.some((brokenRule) => brokenRule.rule === rule)) return false;
    [shortestPlay, result] = [next, otherResult];
    return true;
  };
  /** Leaves out one step and tries other seeds for the rest, which may have to choose differently then. */
  const tryOtherSeeds = async () => {
    const { steps } = shortestPlay;
    for (const index of steps.keys()) {
      const otherSteps = steps.toSpliced(index, 1);
      for (const [position, step] of otherSteps.entries()) {
        for (let seed = 0; seed < SEEDS_PER_STEP; seed++) {
          if (await keepIfBroken({ ...shortestPlay, steps: otherSteps.with(position, { ...step, seed }) })) return;
        }
      }
    }
  };
  for (let length = Infinity; shortestPlay.steps.length < length; ) {
    length = shortestPlay.steps.length;
    for (let index = length - 1; index >= 0; index--)
      await keepIfBroken({ ...shortestPlay, steps: shortestPlay.steps.toSpliced(index, 1) });
    if (shortestPlay.steps.length === length) await tryOtherSeeds();
  }
  for (const [index, { name, seed, mishap }] of shortestPlay.steps.entries()) {
    const isSame =
      mishap &&
      !(await keepIfBroken({ ...shortestPlay, steps: shortestPlay.steps.with(index, { name, seed }) })) &&
      mishap;
    if (isSame && isSame.next === 'else') {
      await keepIfBroken({
        ...shortestPlay,
        steps: shortestPlay.steps.with(index, { name, seed, mishap: { ...isSame, next: 'again' } }),
      });
    }
    if (seed)
      await keepIfBroken({
        ...shortestPlay,
        steps: shortestPlay.steps.with(index, { ...(shortestPlay.steps[index] ?? { name }), seed: 0 }),
      });
  }
  return { best: shortestPlay, result };
};

const shortOfStep = ({ name, seed, mishap }: Step) => {
  if (!mishap) return seed ? `${name}:${seed}` : name;
  const { write, how, next } = mishap;
  return [name, seed, how, write, next].join(':');
};
/**
 * Returns a play as text, such as "office page.guests tools.lan:4711 page.wifi:0:lost:3:else": the place, then the
 * changes with their seeds. Here, the answer to the third write of the last change is lost, and the user then saves
 * something else.
 */
const shortOf = ({ place, steps }: Play) => [place, ...steps.map(shortOfStep)].join(' ');
const playOf = (short: string): Play => {
  const [place = '', ...steps] = short.split(' ');
  return {
    place,
    steps: steps.map((step) => {
      const [name = '', seed, how, write, next] = step.split(':');
      const mishap = how ? ({ how, write: Number(write), next } as Mishap) : undefined;
      return { name, seed: Number(seed ?? 0), mishap };
    }),
  };
};

const reportOf = (best: Play, { descriptions, brokenRules }: Result) =>
  [
    `Broken: ${brokenRules.map(({ rule }) => rule).join('; ')}`,
    ...descriptions.map((line, index) => `${index + 1}. ${line}`),
    ...brokenRules.flatMap(({ what }) => what.map((line) => `→ ${line}`)),
    `ONLY='${shortOf(best)}'`,
  ].join('\n    ');

/** Tells whether `all` contains the changes of `few` in this order. */
const isAmong = (few: Step[], all: Step[]) => {
  let found = 0;
  for (const { name } of all) if (name === few[found]?.name) found++;
  return found === few.length;
};

/** Small numbers come more often: most changes have few writes. */
const FAILING_WRITES = [1, 1, 2, 2, 3, 3, 4, 5, 6];

/** Few, so that the same changes meet often. */
const KINDS_PER_PLAY = [2, 3, 4];

const say = (text: string) => void process.stdout.write(`${text}\n`);

/**
 * Makes random plays at each place in turn, and prints the shortest one for each fault. Avoids plays that contain one
 * of these.
 */
const explore = async () => {
  const random = randomNumbers(Number(SEED));
  const faultyPlays: Play[] = [];
  let count = 0;
  const pick = (among: string[]) => among[Math.floor(random() * among.length)] ?? '';
  const isKnown = ({ place, steps }: Play) =>
    faultyPlays.some((faultyPlay) => faultyPlay.place === place && isAmong(faultyPlay.steps, steps));
  const namesAt = (place: string) =>
    Object.keys(places[place]?.changes ?? {}).filter((name) => !WITHOUT || !RegExp(WITHOUT).test(`${place} ${name}`));
  const drawMishap = (): Mishap => ({
    write: FAILING_WRITES[Math.floor(random() * FAILING_WRITES.length)] ?? 1,
    how: (['refused', 'lost', 'cut'] as const)[Math.floor(random() * 3)] ?? 'lost',
    next: random() < 0.5 ? 'again' : 'else',
  });
  const drawPlay = (place: string, names: string[], mishaps: number) => {
    const chosenNames = Array.from({ length: KINDS_PER_PLAY[Math.floor(random() * KINDS_PER_PLAY.length)] ?? 2 }, () =>
      pick(names),
    );
    let newPlay: Play = { place, steps: [] };
    for (let length = 5 + Math.floor(random() * 4); length > 0; length--) {
      const step = { name: pick(chosenNames), seed: 1 + Math.floor(random() * 1e6) };
      const mishap = mishaps && random() * 10 < mishaps ? drawMishap() : undefined;
      const next = { place, steps: [...newPlay.steps, { ...step, mishap }] };
      if (!isKnown(next)) newPlay = next;
    }
    return newPlay;
  };
  for (let round = 0; count < Number(STEPS); round++) {
    for (const place of Object.keys(places)) {
      const names = namesAt(place);
      if (!names.length) continue;
      const newPlay = drawPlay(place, names, Number(MISHAPS ?? (round % 2) * 5));
      const result = await play(newPlay);
      count += result.descriptions.length;
      const [firstBroken] = result.brokenRules;
      if (!firstBroken) continue;
      const { best, result: shortestResult } = await shrink(newPlay, firstBroken.rule);
      faultyPlays.push(best);
      say(reportOf(best, shortestResult));
    }
  }
  return { count, faults: faultyPlays.length };
};

test.each(ONLY ? [ONLY] : found)('%s', async (short) => {
  const best = playOf(short);
  const result = await play(best);
  if (result.brokenRules.length) say(reportOf(best, result));
  expect(result.brokenRules).toEqual([]);
  // The last change may be rejected by its form by now. If another one is missing, the play proves nothing.
  expect(result.descriptions.length).toBeGreaterThanOrEqual(best.steps.length - 1);
});

if (!ONLY) {
  test('random changes break no rule', async () => {
    const { count, faults } = await explore();
    say(`SEED=${SEED} STEPS=${STEPS}: ${count} changes, ${faults} faults`);
    expect(faults).toBe(0);
  }, 3_600_000);
}
