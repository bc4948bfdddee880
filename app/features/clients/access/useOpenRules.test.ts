import { act, renderHook } from '@testing-library/react-native';
import { navigate } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { useOpenRules } from './useOpenRules';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));
jest.mock('#/model/share/isShared', () => ({ ...jest.requireActual('#/model/share/isShared'), mayWrite: () => false }));
jest.mock('#/model/clients/aclDocument', () => ({
  ...jest.requireActual('#/model/clients/aclDocument'),
  getAccessCtrlInCheck: async () => ({ isValid: false }),
}));
jest.mock('#/core/changes/readModifyWrite', () => ({
  ...jest.requireActual('#/core/changes/readModifyWrite'),
  readModifyWrite: async () => {
    throw new Error('The gateway is busy.');
  },
}));

const client = { mac: '02:00:00:00:00:01', guardInfo: { ruleList: [{}] } } as never;

test('a user who may only look through the cloud can still delete rules on site', async () => {
  const choose = async (fromNimbo: boolean) => {
    const { result } = renderHook(() => useOpenRules({ network: { lnid: 'inn' }, fromNimbo }));
    await act(async () => result.current.choose(client, true));
    return [overlays.list().length, jest.mocked(navigate).mock.calls.length];
  };
  expect(await choose(true)).toEqual([0, 1]);
  expect(await choose(false)).toEqual([1, 1]);
});

test('if old rules can’t be deleted, the user reads that once, with the reason', async () => {
  for (const { id } of overlays.list()) overlays.close(id);
  const { result } = renderHook(() => useOpenRules({ network: { lnid: 'inn' }, fromNimbo: false }));
  await act(async () => result.current.choose(client, true));
  const question = overlays.list()[0]?.entry;
  await act(async () => (question?.kind === 'alert' ? question.buttons?.at(-1)?.onPress?.() : undefined));
  expect(overlays.list().at(-1)?.entry).toMatchObject({
    message: 'The old rules could not be deleted. The gateway is busy.',
  });
});
