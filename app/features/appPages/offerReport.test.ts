/*
 * Plays the whole report with three replies to the post, and checks that exactly one message
 * remains on the screen afterwards.
 */
import { overlays } from '#/core/overlays';
import { connectTelemetry, outside } from '#/core/telemetry/outside';
import { I18n } from '#/core/text/I18n';
import { offerReport } from './offerReport';

/**
 * Reads an overlay's title or, if it has none, its text.
 */
const texts = () =>
  overlays.list().map(({ entry }) => ('title' in entry && entry.title) || ('text' in entry && entry.text));

test.each([
  ['arrives', async () => ({ code: 0 }), 'home.reported'],
  ['is refused', async () => ({ code: 27, msg: 'No' }), 'home.reportFailed'],
  ['stays here', () => Promise.reject({ kind: 'offline' }), 'home.reportFailed'],
])('the user is told when the reported log %s', async (_, nimboPost, told) => {
  connectTelemetry({ ...outside, nimboPost } as Parameters<typeof connectTelemetry>[0]);
  // The overlays outlive a single case, so those of the previous one are closed first.
  for (const { id } of overlays.list()) overlays.close(id);
  offerReport();
  const [{ id, entry } = { id: 0, entry: undefined }] = overlays.list();
  overlays.close(id);
  // The last button is the one that sends.
  if (entry?.kind === 'alert') entry.buttons.at(-1)?.onPress?.();
  // Lets the waiting promises finish before the messages are read.
  await new Promise(setImmediate);
  expect(texts()).toEqual([I18n.t(told)]);
});
