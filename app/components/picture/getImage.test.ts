/*
 * Checks the fallback of `getImage`: an unknown name gives the general picture and an error on the
 * console.
 */
import { getImage } from './getImage';

test('a name without a picture is reported and shows a general one', () => {
  const report = jest.spyOn(console, 'error').mockImplementation(() => {});
  const general = getImage('speed_icon');
  // Shows that the general picture has a row of its own and wasn't itself a fallback.
  expect(report).not.toHaveBeenCalled();
  expect(getImage('no such picture')).toEqual(general);
  expect(report).toHaveBeenCalledWith('not found image:', 'no such picture');
  report.mockRestore();
});
