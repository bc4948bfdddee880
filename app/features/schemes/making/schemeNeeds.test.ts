import { configure, type Edition } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { beyondGateways, roomRefusal } from './schemeLimits';
import {
  gatewayFlags,
  gatewayForm,
  gatewayNeeds,
  peopleIn,
  requestFor,
  roomForm,
  schemeRooms,
  switchForm,
  switchNeeds,
} from './schemeNeeds';
import { type SchemeScene, schemeScenes, VILLA } from './schemeScenes';
import { stepNames, stepsOf } from './schemeSteps';
import { schemeTexts } from './schemeTexts';

const scene = (key: string) => schemeScenes.find((schemeScene) => schemeScene.key === key) as SchemeScene;
const hotel = (edition: Edition) => {
  configure({ edition });
  return requestFor(scene('hotel'), true);
};

test.each([
  [{}, ''],
  [{ number: 999, portNumber: 0 }, ''],
  [{ number: 0 }, 'Guest rooms: enter how many there are.'],
  [{ staNumber: 0 }, 'Guest rooms: enter how many people are in each.'],
  [{ number: 1200 }, 'Guest rooms, “How many”: enter at most 999.'],
  [{ portNumber: 1000 }, 'Guest rooms, “Network sockets in each”: enter at most 999.'],
])('the numbers %j of a kind of room', (numbers, refusal) => {
  const [room] = roomForm(hotel('intl'));
  expect(room && roomRefusal({ ...room, ...numbers })).toBe(refusal);
});

test('each edition sends the same answers in its own form', () => {
  const marks = () => {
    const form = roomForm(requestFor(scene('hotel'), true));
    const [wall, ceiling] = schemeRooms(form);
    const [moved] = schemeRooms(form.map((room) => ({ ...room, apType: 'celling' })));
    const bands = [wall, ceiling, moved].map((room) => room?.isDoubleFrequencyFirst);
    return [wall?.isIronGate, wall?.isSupportWallAp, ...bands];
  };
  const domestic = hotel('default');
  expect(marks()).toEqual([0, 1, 0, 2, 1]);
  expect(domestic.sceneReq.gateways).toEqual({});
  expect(stepsOf(domestic)).toHaveLength(4);
  const intl = hotel('intl');
  expect(marks()).toEqual([1, 1, 2, 2, 2]);
  expect(intl.sceneReq.gateways).toEqual({ smb_classify: 'tolvar' });
  expect(stepsOf(intl)).toHaveLength(3);
});

test('only people in chosen rooms that count are counted', () => {
  const people = (key: string, change: object = {}) =>
    peopleIn(roomForm(requestFor(scene(key), true)).map((room) => ({ ...room, number: 10, ...change })));
  // Guest rooms hold two people, meeting rooms twenty. The lobby and villas don't count.
  expect([people('hotel'), people('villa'), people('hotel', { selected: false })]).toEqual([220, 0, 0]);
  // One for each single office.
  expect(people('office', { isPeopleType: false, staNumber: 1 })).toBe(30);
});

test('a gateway beyond the limits is refused before it is sent', () => {
  const beyond = (sceneType: string, bandwidth: number, staNumber: number) =>
    beyondGateways(sceneType, { bandwidth, staNumber, ...gatewayFlags });
  configure({ edition: 'default' });
  expect([beyond('酒店', 1000, 1200), beyond(VILLA, 500, 60)]).toEqual(['', '']);
  for (const [type, line, people] of [
    ['酒店', 1001, 1],
    ['酒店', 100, 1201],
    [VILLA, 501, 1],
    [VILLA, 100, 61],
  ] as const) {
    expect(beyond(type, line, people)).not.toBe('');
  }
  configure({ edition: 'intl' });
  expect([beyond(VILLA, 200, 1), beyond(VILLA, 201, 1) && 'refused']).toEqual(['', 'refused']);
});

test('layer 3 counts only if it was asked for, and a gateway tells whether it has a controller', () => {
  const form = { ...switchForm(hotel('default')), is3Layer: true };
  expect([switchNeeds(form).layer, switchNeeds({ ...form, isLayerSelect: false }).layer]).toEqual([3, 2]);
  const gateway = gatewayForm(hotel('default'));
  expect(gatewayNeeds({ ...gateway, hasMultilWan: true })).toMatchObject({ wanNumber: 2, acFunction: 'HUZ' });
  const without = gatewayNeeds({ ...gateway, hasAcControl: false });
  expect([without.hasAcControl, 'acFunction' in without, without.wanNumber]).toEqual(['', false, 1]);
});

test('every computed text key exists', () => {
  const own = [
    ...Object.keys(gatewayFlags),
    ...Object.values(stepNames).map((name) => `steps.${name}`),
    ...schemeScenes.flatMap(({ key, rooms, grades }) => [
      key,
      ...rooms.map((room) => room.key),
      ...grades.map((grade) => `grades.${grade}`),
    ]),
  ].map((key) => `makeSchemes.${key}`);
  const intl = schemeScenes.map(({ id }) => `MakeSchemesIntl.scenes.${id}.name`);
  const keys = [...own, ...intl, ...Object.values(schemeTexts).flat()];
  expect(keys.filter((key) => I18n.t(key) === key)).toEqual([]);
});
