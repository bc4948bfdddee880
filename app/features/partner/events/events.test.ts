import { ask } from '#/components/overlay/ask';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { eventsIn } from '../../../../simulator/events';
import { getScheduleList, ownAccount } from './eventCalls';
import { isFinished, withTimes } from './eventTimes';
import { bodyOf, type EventForm, faultsOf, formOf, newForm } from './form/eventForm';
import { changeEvent, createEvent, deleteEvent } from './form/saveEvent';

jest.mock('#/components/overlay/ask', () => ({ ask: jest.fn() }));

const sim = useSimulator();
const line = useFaultyLine(sim, '/');

// In the morning, so that the simulated events end on the same day.
beforeAll(() => sim.world.clock.moveTo(new Date().setUTCHours(4, 0)));

const inZone = (timeZone: string) => {
  const { nimboAuth } = store.getState().app;
  store.dispatch(appActions.setNimboAuth({ ...nimboAuth, timeZone } as NonNullable<typeof nimboAuth>));
};

beforeEach(async () => {
  jest.spyOn(console, 'log').mockImplementation();
  line.mend();
  jest.mocked(ask).mockReset();
  await signIn();
});

const own = async (code: string) => {
  const { data = [] } = await getScheduleList(ownAccount(), 'workshop');
  const foundSchedule = data.find(({ workshopCode }) => workshopCode === code);
  if (!foundSchedule) throw new Error(`no ${code}`);
  return withTimes(foundSchedule);
};
const asked = (part: string) => line.requests.filter(({ route }) => route.includes(part)).length;
const organiser = { mayPublish: true };

const summer: EventForm = {
  theme: ' Summer school ',
  description: 'Outside',
  date: '2031-07-15',
  from: '09:00',
  to: '12:30',
  activityType: 1,
  isPublic: false,
  meetingLink: '',
};

test.each([
  ['Europe/Paris', '2031-07-15T07:00:00Z'],
  ['America/New_York', '2031-07-15T13:00:00Z'],
  ['AET', '2031-07-14T23:00:00Z'],
])('an event has its date and times in the zone %s', (zone, start) => {
  inZone(zone);
  const body = bodyOf(summer, organiser);
  expect(new Date(body.releaseTime).toISOString()).toBe(start.replace('Z', '.000Z'));
  const event = withTimes({ ...body, workshopCode: 'S1' });
  expect(event).toMatchObject({ date: '2031-07-15', from: '09:00', to: '12:30' });
  expect(bodyOf(formOf(event), { ...organiser, before: event }).releaseTime).toBe(body.releaseTime);
});

const begun = () => {
  const releaseTime = Date.now() - 3600000;
  return withTimes({
    ...bodyOf(summer, organiser),
    workshopCode: 'B1',
    releaseTime,
    finnishTime: Date.now() + 3600000,
  });
};

test('what keeps an event from being saved', () => {
  jest.spyOn(Date, 'now').mockReturnValue(new Date().setUTCHours(12, 0));
  const faults = (changes: Partial<EventForm>, rules = {}) =>
    Object.keys(faultsOf({ ...summer, ...changes }, { ...organiser, ...rules }));
  expect(faults({})).toEqual([]);
  expect(faults({ theme: '', description: '' })).toEqual(['theme', 'description']);
  expect(faults({ to: '09:00' })).toEqual(['time']);
  expect(faults({ to: '01:00' })).toEqual(['time']);
  expect(faults({ to: '01:00' }, { isKit: true })).toEqual([]);
  expect(faults({ isPublic: true, meetingLink: 'meet' })).toEqual(['meetingLink']);
  expect(faults({ isPublic: true, meetingLink: 'meet' }, { mayPublish: false })).toEqual([]);
  const before = begun();
  const started = formOf(before);
  expect(faultsOf({ ...started, theme: 'New' }, { ...organiser, before }).time).toBeUndefined();
  expect(faultsOf({ ...started, date: '2020-01-01' }, { ...organiser, before }).time).toBe('Workshop.changeError');
  jest.mocked(Date.now).mockRestore();
});

test('an event is over only after its last moment', () => {
  const event = begun();
  jest.spyOn(Date, 'now').mockReturnValue(event.finnishTime);
  expect(isFinished(event)).toBe(false);
  jest.mocked(Date.now).mockReturnValue(event.finnishTime + 1);
  expect(isFinished(event)).toBe(true);
  jest.mocked(Date.now).mockRestore();
});

test('a form creates one event even if answers are lost; another form creates a second one like it', async () => {
  const body = bodyOf(summer, organiser);
  const form = {};
  const count = () => eventsIn(sim.world).filter(({ theme }) => theme === 'Summer school').length;
  line.fault = ({ route }) => (route.includes('/create') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => createEvent(form, body))).rejects.toThrow('No answer');
  expect(count()).toBe(0);
  line.fault = ({ route }) => (route.includes('/create') ? 'lost' : undefined);
  const made = await withShortTimeouts(() => createEvent(form, body));
  expect(made.base64).toMatch(/^data:image/);
  expect(count()).toBe(1);
  line.mend();
  expect((await createEvent({}, body)).workshopCode).not.toBe(made.workshopCode);
  expect(count()).toBe(2);
});

test('only what the user has changed is written', async () => {
  const before = await own('VLAN101');
  const event = eventsIn(sim.world).find(({ workshopCode }) => workshopCode === 'VLAN101');
  if (!event) throw new Error('no event');
  event.description = 'Changed on another phone';
  const form = { ...formOf(before), theme: 'VLANs' };
  line.fault = ({ route }) => (route.includes('/update') ? 'lost' : undefined);
  const changed = await withShortTimeouts(() => changeEvent(form, before, organiser));
  expect(event).toMatchObject({ theme: 'VLANs', description: 'Changed on another phone' });
  expect(event.releaseTime).toBe(before.releaseTime);
  line.mend();
  await changeEvent(formOf(changed), changed, organiser);
  expect(asked('/update') + asked('/check')).toBe(0);
  await changeEvent({ ...formOf(changed), theme: before.theme }, changed, organiser);
  expect(event.theme).toBe(before.theme);
});

test.each([
  ['the same', '23:30'],
  ['others', undefined],
])('after hours were sent without an answer, the user can save %s', async (_, wantedEnd) => {
  const before = await own('MESH26');
  const to = wantedEnd ?? before.to;
  const earlierSave = {};
  let isSent = false;
  line.fault = ({ route }) => {
    if (isSent) return 'cut';
    isSent = route.includes('/update');
    return isSent ? 'lost' : undefined;
  };
  const longForm = { ...formOf(before), to: '23:30' };
  await expect(withShortTimeouts(() => changeEvent(longForm, before, organiser, earlierSave))).rejects.toThrow();
  line.mend();
  const saved = await changeEvent({ ...formOf(before), to }, before, organiser, earlierSave);
  expect((await own('MESH26')).to).toBe(to);

  // From then on, changes from another phone stay again.
  await changeEvent({ ...formOf(saved), theme: 'Changed on another phone' }, saved, organiser);
  await changeEvent({ ...formOf(saved), to: '23:45' }, saved, organiser, earlierSave);
  expect(await own('MESH26')).toMatchObject({ theme: 'Changed on another phone', to: '23:45' });
  await changeEvent(formOf(before), await own('MESH26'), organiser);
});

test('fields that belong together are not mixed with those from another phone', async () => {
  const before = await own('MESH26');
  const event = eventsIn(sim.world).find(({ workshopCode }) => workshopCode === 'MESH26');
  if (!event) throw new Error('no event');
  const { releaseTime, finnishTime } = event;
  Object.assign(event, { publicMeeting: 0, meetingLink: '' });
  event.releaseTime = finnishTime + 3600000;
  event.finnishTime = finnishTime + 7200000;
  const to = withTimes({ ...event, finnishTime: finnishTime - 1800000 }).to;
  const meetingLink = 'https://meet.example.com/new';
  await changeEvent({ ...formOf(before), to, meetingLink }, before, organiser);
  expect(event).toMatchObject({ releaseTime, finnishTime: finnishTime - 1800000, publicMeeting: 1, meetingLink });
});

test('without the right to publish, a save leaves the online meeting as it is', async () => {
  const before = await own('MESH26');
  await changeEvent({ ...formOf(before), description: 'New' }, before, { mayPublish: false });
  expect(await own('MESH26')).toMatchObject({ publicMeeting: 1, meetingLink: before.meetingLink });
});

test('if the cloud objects to a change, the user decides', async () => {
  const [before, otherEvent] = [await own('MESH26'), await own('WIFI7')];
  const form = { ...formOf(before), date: otherEvent.date, from: otherEvent.from, to: otherEvent.to };
  const press = (index: number) =>
    jest.mocked(ask).mockImplementation(({ buttons }) => {
      buttons[index]?.onPress?.();
      return 0;
    });
  press(0);
  await expect(changeEvent(form, before, organiser)).rejects.toThrow('canceled');
  expect((await own('MESH26')).date).toBe(before.date);
  press(1);
  await changeEvent(form, before, organiser);
  expect((await own('MESH26')).date).toBe(otherEvent.date);
  expect(jest.mocked(ask).mock.calls[0]?.[0].message).toContain('Wi-Fi 7 for hotels');
});

test('a kit event lasts a hundred years', () => {
  const body = bodyOf({ ...newForm(6, 'Tolvar tavrin'), theme: 'Kits' }, { isKit: true, mayPublish: false });
  expect(body.finnishTime - body.releaseTime).toBe(3153600000000);
  expect(body).not.toHaveProperty('publicMeeting');
});

test('an event is deleted even if the answer is lost; another user’s event can’t be deleted', async () => {
  line.fault = ({ route }) => (route.includes('/delete') ? 'lost' : undefined);
  await withShortTimeouts(() => deleteEvent('VLAN101'));
  expect(eventsIn(sim.world).some(({ workshopCode }) => workshopCode === 'VLAN101')).toBe(false);
  line.fault = ({ route }) => (route.includes('/delete') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => deleteEvent('WIFI7'))).rejects.toThrow('could');
  line.mend();
  await signIn('colleague@example.com');
  await deleteEvent('WIFI7').catch(() => {});
  expect(eventsIn(sim.world).some(({ workshopCode }) => workshopCode === 'WIFI7')).toBe(true);
});
