import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { eventsIn } from '../../../../simulator/events';
import { getCouponList } from '../accounts/partnerCalls';
import {
  answerAt,
  fillIn,
  isUnfinished,
  scoreChoices,
  scoreSteps,
  surveyAnswers,
  type WorkshopForm,
  type WorkshopQuestion,
} from './questions';
import { checkIn, findCheckIn, readQuestions } from './sendAnswers';

const sim = useSimulator();
const line = useFaultyLine(sim, '/');
const role = { companyName: 'Brightline Networks', userName: 'Tom Berg' };

beforeEach(() => {
  line.mend();
  jest.spyOn(console, 'log').mockImplementation();
});

const question = (title: string, more: Partial<WorkshopQuestion> = {}): WorkshopQuestion => ({
  type: 4,
  title,
  optional: 0,
  ...more,
});
const group = question('The event: ', { type: 0, optional: 1, subQuestion: [question('pace'), question('room')] });

test('each answer gets an entry; those of a group carry its title', () => {
  const questions = answerAt([question('Name'), group, question('Town')], 'fast', 1, 0);
  expect(surveyAnswers(questions)).toEqual([
    { id: 1, type: 4, title: 'Name' },
    { id: 2, type: 4, title: 'The event: pace', answers: 'fast' },
    { id: 3, type: 4, title: 'The event: room' },
    { id: 4, type: 4, title: 'Town' },
  ]);
});

test.each<[string, Partial<WorkshopForm>, points: number, isUnfinished: boolean]>([
  ['nothing is asked', {}, 0, false],
  ['an answer is missing', { questions: [question('Name')] }, 0, true],
  ['an answer in a group is missing', { questions: [group] }, 0, true],
  ['the first of a list is chosen', { questions: [question('What', { type: 3, answers: 1 })] }, 0, false],
  ['a question of an unknown kind has to be answered', { questions: [question('Draw', { type: 9 })] }, 0, true],
  ['the score is missing', { score: { title: 'How was it?' } }, 0, true],
  ['the score is there', { score: { title: 'How was it?' } }, 3, false],
])('%s', (_, form, points, result) => {
  expect(isUnfinished({ questions: [], score: { show: false }, ...form }, points)).toBe(result);
});

test('scores go in the steps of their rule', () => {
  expect(scoreChoices({ min: 1, max: 5, unit: 1 })).toEqual([5, 4, 3, 2, 1]);
  expect(scoreChoices({ min: 0.1, max: 0.5, unit: 0.1 })).toEqual([0.5, 0.4, 0.3, 0.2, 0.1]);
  expect(scoreSteps({ min: 4, max: 10, unit: 2 })).toEqual({ step: 2, first: 2, last: 5 });
});

/** Returns the answers to an event's questions, as the screen would send them. */
const answered = async (workshopCode: string, kind: number) => {
  const read = await readQuestions(kind);
  const { questions, filled } = fillIn(read.questions, role);
  return { workshopCode, form: { ...read, questions }, points: 4, filled };
};

test('answering an event’s questions checks the user in and earns him its coupon', async () => {
  await signIn('employee@example.com');
  const [coupon] = await checkIn(await answered('rina1', 2));
  expect((await getCouponList()).data).toContainEqual(coupon);
  expect(await findCheckIn('rina1')).toMatchObject({ workshopCode: 'RINA1', type: 2 });
  const event = eventsIn(sim.world).find(({ workshopCode }) => workshopCode === 'RINA1');
  expect(event?.surveys).toMatchObject([{ company: role.companyName, position: role.userName, data: { length: 3 } }]);
});

test('refused answers don’t check the user in; a check-in without an answer is looked up', async () => {
  await signIn('employee@example.com');
  const answers = await answered('WIFI7', 0);
  line.fault = ({ route }) => (route.endsWith('/survey') ? { code: 5, msg: 'Too late' } : undefined);
  await expect(checkIn(answers)).rejects.toThrow(/Too late/);
  expect(await findCheckIn('WIFI7')).toBeUndefined();
  line.fault = ({ route }) => (route.endsWith('/punch') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => checkIn(answers))).rejects.toThrow();
  line.fault = ({ route }) => (route.endsWith('/punch') ? 'lost' : undefined);
  expect(await checkIn(answers)).toEqual([]);
  expect(await findCheckIn('WIFI7')).toBeDefined();
});

test('without the kinds of events, the questions can’t be read', async () => {
  line.fault = ({ route }) => (route.includes('/workshop/types') ? { code: 5 } : undefined);
  await expect(readQuestions(2)).rejects.toThrow();
});
