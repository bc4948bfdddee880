import { Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { type SceneAttempt, sendAttempt } from './attempts';
import { type PlanConflict, settlePlan } from './othersChanges';
import type { SceneView } from './SceneChange';
import { FREE_PORT, portMarkOf } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { defaultLineNetItem } from './sceneDefaults';

const wired = (keyId: number, vlan: string, workName: string): SceneBusinessItem => ({
  ...structuredClone(defaultLineNetItem),
  ...{ keyId, vlan, workName, isOpen: true },
});

/** Returns a network with wired networks at the gateway's second LAN port. */
const view = (...lineNetList: SceneBusinessItem[]): SceneView => ({
  ...{ wirelessList: [], lineNetList, applicationList: [], loqDevList: [] },
  vuPortSelected: [FREE_PORT, lineNetList[0] ? portMarkOf(lineNetList[0]) : FREE_PORT],
});

test('a refused attempt is forgotten', async () => {
  const tried: SceneAttempt[] = [];
  const ending = (error: Error) => sendAttempt(tried, view(), () => Promise.reject(error)).catch(() => tried.length);
  expect([await ending(new Refused('busy')), await ending(new Unanswered())]).toEqual([0, 1]);
});

test('a LAN port of the gateway that another user has taken meanwhile is refused', () => {
  const [tills, bar] = [wired(50, '50', 'Tills'), wired(51, '22', 'Bar')];
  const settle = (plan: SceneView, before: SceneView, present: SceneView) =>
    settlePlan({ ...plan, before }, present, [], () => undefined);
  const text = I18n.t('NetSceneSmart.portTaken', { port: 'LAN1', vlan: 22 });
  const taking = () => settle(view(tills), view(), view(bar));
  expect(taking).toThrow(text);
  try {
    taking();
  } catch (error) {
    expect((error as PlanConflict).plan.vuPortSelected).toEqual([FREE_PORT, portMarkOf(bar)]);
  }
  // The page has shown the other one, and the user has given its port to his own.
  const plan = { ...view(tills), lineNetList: [tills, bar] };
  expect(settle(plan, view(bar), view(bar)).vuPortSelected).toEqual(plan.vuPortSelected);
});
