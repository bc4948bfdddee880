/*
 * Runs `keeper` through failed and answered writes and compares the changes that reach the write
 * callback. The order of the calls matters, since each expected change depends on the ones before.
 */
import { keeper } from './keeper';

test('what an unanswered try may have changed is sent again, and only until an answer comes', async () => {
  const sent: object[] = [];
  const answered = async (changes: object) => void sent.push(changes);
  const cut = async () => Promise.reject(new Error('cut'));
  const plain = { materialTitle: 'Welcome', picture: null };
  const adorned = { materialTitle: 'Stay a while', picture: 'logo' };
  const keep = keeper(plain);

  await expect(keep(adorned, cut)).rejects.toThrow('cut');
  expect(await keep(plain, answered)).toBe(true);
  // The same content again, now after an answer: nothing is in doubt any more, so the change is
  // `{}`.
  await keep(plain, answered);
  await keep(adorned, answered);
  await expect(keep({ ...adorned, picture: null }, cut)).rejects.toThrow('cut');
  await keep(adorned, answered);
  expect(sent).toEqual([plain, {}, adorned, { picture: 'logo' }]);
});

test('a new poster is sent whole until it is there', async () => {
  const keep = keeper();
  const poster = { materialTitle: '', picture: null };
  await expect(keep(poster, () => Promise.reject(new Error('cut')))).rejects.toThrow('cut');
  const write = jest.fn().mockResolvedValue(undefined);
  // The second call starts after the first is answered, hence false, then true.
  expect([await keep(poster, write), await keep(poster, write)]).toEqual([false, true]);
  expect(write.mock.calls).toEqual([[poster], [{}]]);
});
