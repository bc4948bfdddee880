import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { getBindMsgList, getBindMsgOutline } from '#/services/cloud/customerBind';
import { useSimulator } from '#/testing/simulator';
import { acceptRequest, answerQuestion, rejectRequest } from './answerRequest';
import type { BindMessage } from './bindMessage';

const line = useFaultyLine(useSimulator());

test('an answered request counts as answered, even if the cloud’s reply is lost', async () => {
  jest.spyOn(console, 'log').mockImplementation();
  await signIn('owner@example.com');
  const messages = async () => (await getBindMsgList()).data as BindMessage[];
  const unread = async () => (await getBindMsgOutline()).data?.unreadCount ?? 0;
  const before = await unread();
  const [invitation, customer, company] = (await messages()) as [BindMessage, BindMessage, BindMessage];
  line.fault = ({ route }) => (route.includes('/verify') ? 'lost' : undefined);
  await acceptRequest(invitation);
  await rejectRequest(customer);
  line.fault = ({ route }) => (route.includes('/verify') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => acceptRequest(company, 'One'))).rejects.toThrow();
  expect((await messages()).slice(0, 3).map(({ bindStatus }) => bindStatus)).toEqual(['Binded', 'Reject', 'Init']);
  expect(await unread()).toBe(before - 2);
});

test('an answered question counts as answered, even if the cloud’s reply is lost', async () => {
  await signIn('owner@example.com');
  const answer = () => withShortTimeouts(() => answerQuestion(1, { feedback: 'On the stairs' }));
  line.fault = ({ route }) => (route.includes('/finish') ? 'cut' : undefined);
  await expect(answer()).rejects.toThrow();
  line.fault = ({ route }) => (route.includes('/finish') ? 'lost' : undefined);
  await answer();
});
