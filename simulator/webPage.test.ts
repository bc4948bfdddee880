/*
 * Checks three simulated web pages over HTTP against one simulator, which starts before the tests
 * and closes after them. The test changes the world directly, logs in for two keys and then reads
 * each page as an entitled user, as another user and without a key.
 */
import { type Simulator, startSimulator } from './start';

let sim: Simulator;
beforeAll(async () => {
  sim = await startSimulator();
});
afterAll(() => sim.close());

const logIn = async (account: string): Promise<string> => {
  const body = JSON.stringify({ account, password: 'Network-2026' });
  const headers = { 'content-type': 'application/json' };
  return (await (await fetch(`${sim.url}/cloud/cx/login/password`, { method: 'POST', headers, body })).json()).key;
};

const read = async (path: string, language = 'en') =>
  (await fetch(sim.url + path, { headers: { accept: 'text/html', 'accept-language': language } })).text();

test('a page about a network says what the cloud knows of it, to its users only', async () => {
  const hotel = sim.world.networks.find(({ lnid }) => lnid === 'harborview0001');
  // An offline device is needed because the Chinese page is expected to contain the word for it.
  const away = sim.world.devices.find(({ networkId, status }) => networkId === hotel?.lnid && status === 'OFF');
  if (!away) throw new Error('All devices are online');
  // The name contains all four signs that HTML escapes. It must be set before the pages are read,
  // as they show the world's present state.
  away.hostName = '<img src=x> & "Bar"';
  const [installer, owner] = await Promise.all(['installer@example.com', 'owner@example.com'].map(logIn));
  for (const path of [
    '/cloud4/admin/config/diagnose?token=',
    '/cloud4/admin/config/score?token=',
    '/pages/view/topo?accessKey=',
  ]) {
    // The key completes the path, which ends with its parameter's name. An empty key stands for a
    // user who is not signed in.
    const pageFor = (key?: string, language?: string) => read(`${path}${key}&groupId=${hotel?.groupId}`, language);
    const page = await pageFor(installer);
    expect(page).toContain('&lt;img src=x&gt; &amp; &quot;Bar&quot;');
    expect(page).not.toContain('<img src=x>');
    expect(await pageFor(installer, 'zh')).toContain('离线');
    expect(await pageFor(owner)).toContain('No permission for this network');
    expect(await pageFor('')).toContain('Sign in to the application');
  }
});
