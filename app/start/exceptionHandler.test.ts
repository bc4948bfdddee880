import { overlays } from '#/core/overlays';
import * as uncaughtErrors from '#/platform/uncaughtErrors';
import { installExceptionHandler } from './exceptionHandler';

test('a thrown value that is no error neither ends the application nor shows a message', () => {
  jest.spyOn(console, 'log').mockImplementation();
  const goOn = jest.fn();
  jest.spyOn(uncaughtErrors, 'onUncaughtError').mockImplementationOnce((handle) => handle({ message: 'odd' }, goOn));
  installExceptionHandler();
  expect([goOn.mock.calls, overlays.list()]).toEqual([[], []]);
});

test('an error that repeats is shown once, until the user has closed the message', () => {
  jest.spyOn(console, 'log').mockImplementation();
  let onError = (_event: { error: unknown }) => {};
  Object.assign(globalThis, {
    addEventListener: (_name: string, listener: typeof onError) => {
      onError = listener;
    },
  });
  installExceptionHandler();
  const error = new TypeError('no such network');
  onError({ error });
  onError({ error });
  onError({ error: new TypeError('something else') });
  expect(overlays.list()).toHaveLength(2);
  for (const { id } of overlays.list()) overlays.close(id);
  onError({ error });
  expect(overlays.list()).toMatchObject([{ entry: { message: expect.stringContaining('TypeError no such network') } }]);
});
