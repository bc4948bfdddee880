/*
 * Checks which changes `contentSaver` hands to its write callback after answered and failed
 * writes. `answered` records them and `cut` rejects without recording, so `sent` shows the
 * answered writes alone.
 */
import { contentSaver } from './contentSaver';

test('what was sent without an answer is sent again, until an answer comes', async () => {
  const sent: object[] = [];
  const answered = async (changes: object) => void sent.push(changes);
  const cut = async () => Promise.reject(new Error('cut'));
  const plain = { materialTitle: 'Welcome', picture: null };
  const adorned = { materialTitle: 'Stay a while', picture: 'logo' };
  const saveContent = contentSaver(plain);

  await expect(saveContent(adorned, cut)).rejects.toThrow('cut');
  // This equals the first content, yet both fields are sent, because the cut write may have stored
  // `adorned`.
  expect(await saveContent(plain, answered)).toBe(true);
  await saveContent(plain, answered);
  await saveContent(adorned, answered);
  await expect(saveContent({ ...adorned, picture: null }, cut)).rejects.toThrow('cut');
  // The cut write differed from the saved content in the picture alone, so the title isn't sent
  // again.
  await saveContent(adorned, answered);
  expect(sent).toEqual([plain, {}, adorned, { picture: 'logo' }]);
});

test('a new poster is sent as a whole until it is saved', async () => {
  const saveContent = contentSaver();
  const poster = { materialTitle: '', picture: null };
  await expect(saveContent(poster, () => Promise.reject(new Error('cut')))).rejects.toThrow('cut');
  const write = jest.fn().mockResolvedValue(undefined);
  expect([await saveContent(poster, write), await saveContent(poster, write)]).toEqual([false, true]);
  expect(write.mock.calls).toEqual([[poster], [{}]]);
});
