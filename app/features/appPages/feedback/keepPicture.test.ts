/*
 * Uploads the same picture twice through `keepPicture`, signed in on the simulator, and checks
 * that each upload gets its own address.
 */
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { keepPicture } from './keepPicture';

useSimulator();

test('several pictures of one feedback are all kept', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  const uri = 'data:image/gif;base64,R0lGODlhAQABAIAAAP8AAP///yH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==';
  const picture = { uri, name: 'fault.gif', mime: 'image/gif', size: 43 };
  // The set drops equal addresses, so its size is 2 only if they differ.
  const kept = [await keepPicture(picture), await keepPicture(picture)];
  expect(new Set(kept).size).toBe(2);
});
