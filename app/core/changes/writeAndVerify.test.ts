/*
 * Checks how sending, verifying and repeating a change end when answers are lost, refused,
 * cancelled or incomplete. Scripted mocks play the server, and call counts prove when asking
 * stops. Delays are mocked away, so the limit on rounds, not the clock, ends an unanswered loop.
 */
import * as reachability from '#/platform/reachability';
import { Canceled } from './Canceled';
import { Refused, Unanswered } from './ensureSuccess';
import { makeChange, retryUntilAnswered, writeAndVerify } from './writeAndVerify';

// Without this, each further round would wait two seconds. The rest of the module stays real.
jest.mock('#/core/helpers/time', () => ({ ...jest.requireActual('#/core/helpers/time'), commonDelay: async () => {} }));

const lost = async () => {
  throw new Unanswered('gone');
};

test('a question that the user cancels is not asked again while a change is checked', async () => {
  const look = jest.fn(async () => {
    throw Object.assign(new Error('no session'), { origin: new Canceled() });
  });
  await expect(writeAndVerify(lost, look)).rejects.toThrow('No answer came');
  expect(look).toHaveBeenCalledTimes(1);
  // The lost first request may have arrived, so the cancellation in the second call ends in
  // `Unanswered`. As the very first failure it would be thrown itself.
  const send = jest.fn(look).mockRejectedValueOnce(new Unanswered());
  await expect(retryUntilAnswered(send)).rejects.toThrow('No answer came');
  expect(send).toHaveBeenCalledTimes(2);
});

test('one incomplete answer does not make a refused or lost change count as done', async () => {
  const refused = async () => {
    throw new Refused('busy');
  };
  // The first answer lacks its list, as if the entry were deleted.
  const half = () => jest.fn(async () => false).mockResolvedValueOnce(true);
  // Yes, then no, counts as not done. In the next line, a second round must say no again before
  // the change fails.
  await expect(makeChange(refused, half())).rejects.toThrow('busy');
  await expect(makeChange(lost, half())).rejects.toThrow('gone');
  await makeChange(refused, async () => true);
});

test('a repeated request ends with the first answer, also with a refusal', async () => {
  // Once a request may have arrived, even a plain error is followed by another try.
  const send = jest.fn(lost).mockRejectedValueOnce(new Unanswered()).mockRejectedValueOnce(new Error('offline'));
  send.mockRejectedValueOnce(new Refused('That name is taken'));
  await expect(retryUntilAnswered(send)).rejects.toThrow('That name is taken');
  expect(send).toHaveBeenCalledTimes(3);
  await expect(retryUntilAnswered(lost)).rejects.toThrow('No answer came');
  const never = jest.fn().mockRejectedValue(new Error('no network'));
  await expect(retryUntilAnswered(never)).rejects.toThrow('no network');
  expect(never).toHaveBeenCalledTimes(1);
});

test('without a connection nothing is checked or sent again', async () => {
  // Being offline both before and after the failure turns `Unanswered` into a plain error.
  const away = jest.spyOn(reachability, 'isDisconnected').mockResolvedValue(true);
  const [look, send] = [jest.fn(), jest.fn(lost)];
  await expect(writeAndVerify(lost, look)).rejects.toThrow('There is no connection');
  await expect(retryUntilAnswered(send)).rejects.toThrow('There is no connection');
  expect([look.mock.calls.length, send.mock.calls.length]).toEqual([0, 1]);
  away.mockRestore();
});
