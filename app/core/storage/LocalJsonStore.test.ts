import { secureStore } from '#/platform/secureStore';
import { storage } from '#/platform/storage';
import { LocalJsonStore } from './LocalJsonStore';

type Bridge = { name: string; pswd?: string; groups?: { devices: { pswd: string }[] }[] };

const names = (store: LocalJsonStore<Bridge>) => store.query().map(({ name }) => name);

test('records survive a restart, and their secrets are encrypted', async () => {
  const before = new LocalJsonStore<Bridge>('restart');
  const groups = [{ devices: [{ pswd: 'open-sesame' }] }];
  before.push({ name: 'a', groups });
  const b = before.push({ name: 'b', pswd: '' });
  before.push({ name: 'c' });
  before.delete(b);
  const changes = jest.fn();
  before.getEmitter().addListener('change', changes);
  const [first] = before.query({ filter: ({ name }) => name === 'a' });
  Object.assign(first as Bridge, { name: 'A' });
  before.update(first as Bridge);
  before.update({ name: 'stranger' });

  await new Promise((resolve) => before.getEmitter().addListener('change', () => resolve(0)));
  while (changes.mock.calls.length < 5) await new Promise((resolve) => setTimeout(resolve, 1));
  expect(await storage.getItem('records:restart')).not.toContain('open-sesame');

  const after = new LocalJsonStore<Bridge>('restart');
  await after.load();
  expect(after.query()).toEqual([{ name: 'A', groups }, { name: 'c' }]);
  expect(changes).toHaveBeenCalledTimes(5);
});

test('changes made before the stored records are read are kept', async () => {
  const seed = new LocalJsonStore<Bridge>('early');
  seed.push({ name: 'old' });
  await seed.load();
  await new Promise((resolve) => setTimeout(resolve, 20));

  const early = new LocalJsonStore<Bridge>('early');
  early.push({ name: 'new' });
  await early.load();
  expect(names(early)).toEqual(['old', 'new']);

  const cleared = new LocalJsonStore<Bridge>('early');
  const clearing = cleared.clearAll();
  cleared.push({ name: 'only' });
  await Promise.all([clearing, cleared.load()]);
  expect(names(cleared)).toEqual(['only']);
});

test('stored records are not overwritten after a failed read', async () => {
  const seed = new LocalJsonStore<Bridge>('failing');
  seed.push({ name: 'old' });
  await new Promise((resolve) => setTimeout(resolve, 20));

  const errors = jest.spyOn(console, 'error').mockImplementation();
  const broken = jest.spyOn(storage, 'getItem').mockRejectedValue(new Error('busy'));
  const store = new LocalJsonStore<Bridge>('failing');
  const loading = store.load();
  store.push({ name: 'new' });
  while (errors.mock.calls.length < 2) await new Promise((resolve) => setTimeout(resolve, 20));
  broken.mockRestore();
  store.push({ name: 'newer' });
  await loading;
  expect(names(store)).toEqual(['old', 'new', 'newer']);
  errors.mockRestore();
});

test('damaged records are kept under another key before new ones replace them', async () => {
  const errors = jest.spyOn(console, 'error').mockImplementation();
  await storage.setItem('records:damaged', '[{"name":"ol');
  const store = new LocalJsonStore<Bridge>('damaged');
  store.push({ name: 'new' });
  await store.load();
  expect(await storage.getItem('records:damaged')).toContain('new');
  expect(await storage.getItem('records:damaged.damaged')).toBe('[{"name":"ol');
  errors.mockRestore();
});

test('secrets survive a start at which their key cannot be read', async () => {
  const fronts: ((state: string) => void)[] = [];
  const start = (): LocalJsonStore<Bridge> => {
    jest.resetModules();
    const addAppStateListener = (front: () => void) => ({ remove: () => {}, isNew: fronts.push(front) });
    jest.doMock('#/platform/phone', () => ({ addAppStateListener }));
    jest.doMock('#/platform/storage', () => ({ storage }));
    jest.doMock('#/platform/secureStore', () => ({ secureStore }));
    const again: typeof import('./LocalJsonStore') = require('./LocalJsonStore');
    return new again.LocalJsonStore('locked');
  };
  const errors = jest.spyOn(console, 'error').mockImplementation();
  const quiet = [jest.spyOn(console, 'log').mockImplementation(), errors];
  start().push({ name: 'old', pswd: 'open-sesame' });
  await new Promise((resolve) => setTimeout(resolve, 20));

  const store = start();
  const locked = jest.spyOn(secureStore, 'getItem').mockRejectedValue(new Error('locked'));
  void store.load();
  const other = start();
  const loading = other.load();
  while (errors.mock.calls.length < 2) await new Promise((resolve) => setTimeout(resolve, 20));
  locked.mockRestore();
  for (const front of fronts) front('active');
  await loading;
  expect(names(other)).toEqual(['old']);
  store.push({ name: 'new' });
  await new Promise((resolve) => setTimeout(resolve, 20));
  for (const spy of quiet) spy.mockRestore();

  const after = start();
  await after.load();
  expect(after.query()).toEqual([{ name: 'old', pswd: 'open-sesame' }, { name: 'new' }]);
});
