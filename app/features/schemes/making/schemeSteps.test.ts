import { ask } from '#/components/overlay/ask';
import { navigate, push } from '#/core/navigation';
import { keepDraft, readDraft } from './quoteDraft';
import { requestFor } from './schemeNeeds';
import { type SchemeScene, schemeScenes } from './schemeScenes';
import { openFirstStep } from './schemeSteps';

jest.mock('#/core/navigation', () => ({ navigate: jest.fn(), push: jest.fn() }));
jest.mock('#/components/overlay/ask', () => ({ ask: jest.fn() }));

test('before another quote begins, the user decides about his earlier answers', async () => {
  const [hotel, office] = schemeScenes as [SchemeScene, SchemeScene];
  const begun = requestFor(hotel, true);
  await keepDraft({ scheme: begun }, 'MSSwitchSelect');
  const scheme = requestFor(office, true);
  await openFirstStep(scheme);
  expect(navigate).not.toHaveBeenCalled();
  const [discard, goOn] = jest.mocked(ask).mock.lastCall?.[0].buttons ?? [];
  goOn?.onPress?.();
  expect(push).toHaveBeenLastCalledWith('MSSwitchSelect', { scheme: begun });

  await discard?.onPress?.();
  expect(await readDraft()).toBeUndefined();
  await openFirstStep(scheme);
  expect(navigate).toHaveBeenLastCalledWith('MSPlaceSelect', { scheme });
  expect(ask).toHaveBeenCalledTimes(1);
});
