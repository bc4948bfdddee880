import { appActions } from '#/core/store/actions';
import { persistor, store } from '#/core/store/store';
import {
  addGlobleNoticeHandler,
  countNotices,
  deleteGlobleNotice,
  getGlobleNotice,
  getGlobleNoticeNums,
} from './accountNotices';
import type { NoticeData, NoticeRecord } from './NoticeRecord';
import {
  addNoticeLocalHandler,
  addNoticeRemoteHandler,
  expireCurrentNotices,
  getAllNotices,
  holdVisit,
  PartlyRead,
  readNotices,
} from './networkNotices';
import { getLastNoticeList } from './spare';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), hasRoute: () => true }));

const notice = (sn: string, data: Partial<NoticeData> = {}): NoticeRecord => ({
  data: { warnType: 1, sn, ...data },
  navigateFunc: async () => {},
});
const names = (notices: NoticeRecord[] = []) => notices.map(({ data }) => data.sn);
const shown = () => names(store.getState().notice.noticeList as NoticeRecord[]);

const a = { lnid: 'a' };
const b = { lnid: 'b' };
const first = jest.fn();
const second = jest.fn();
const onSite = jest.fn();

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation();
  addNoticeRemoteHandler(first, 'first');
  addNoticeRemoteHandler(second, 'second');
  addNoticeLocalHandler(onSite, 'first');
});

// What is still being written must not outlive the tests.
afterAll(() => persistor.flush());

beforeEach(() => {
  store.dispatch(appActions.setNimboAuth({ key: `${Math.random()}` }));
  first.mockReset().mockImplementation(({ lnid }) => [notice(`${lnid} 1`)]);
  second.mockReset().mockImplementation(({ lnid }) => [notice(`${lnid} 2`)]);
  onSite.mockReset().mockImplementation(({ lnid }) => [notice(`${lnid} on site`)]);
});

test('only expired sources are asked again, and notices of one network never appear on another', async () => {
  expect(await getAllNotices()).toEqual([]);
  expect(names(await getAllNotices(false, a, 'remote'))).toEqual(['a 1', 'a 2']);
  expireCurrentNotices('second');
  await getAllNotices();
  expect([first, second].map(({ mock }) => mock.calls.length)).toEqual([1, 2]);
  expect(names(await getAllNotices(false, b))).toEqual(['b 1', 'b 2']);
  expect(names(await getAllNotices(false, null, 'local'))).toEqual(['b on site']);
  store.dispatch(appActions.clearAccount());
  expect(await getAllNotices()).toEqual([]);
});

test('pinned notices come first, then the newest; those of the same age keep their order', async () => {
  first.mockReturnValue([notice('old', { createTime: 1 }), notice('same', { createTime: 5 }), notice('timeless')]);
  second.mockReturnValue([notice('too', { createTime: 5 }), notice('pinned', { createTime: 0, pinned: true })]);
  expect(names(await getAllNotices(true, a, 'remote'))).toEqual(['pinned', 'same', 'too', 'old', 'timeless']);
});

test('a source that fails keeps its notices, is reported and asked again, and delays no other', async () => {
  await readNotices(true, a, 'remote');
  let answer = () => {};
  first.mockImplementation(() => new Promise((_, reject) => (answer = () => reject(new Error('no line')))));
  second.mockReturnValue([notice('new')]);
  const reading = readNotices(true);
  await new Promise((done) => setTimeout(done));
  expect(shown()).toEqual(['a 1', 'new']);
  answer();
  await reading;
  expect(shown()).toEqual(['a 1', 'new']);
  expect(store.getState().notice.noticesUnread).toBe(true);
  first.mockRejectedValue(new PartlyRead([notice('part')], ''));
  await readNotices();
  expect(shown()).toEqual(['part', 'new']);
  first.mockResolvedValue([]);
  await readNotices();
  expect(shown()).toEqual(['new']);
  expect(store.getState().notice.noticesUnread).toBe(false);
});

test('a late answer for a previous network or user changes nothing', async () => {
  const answers: (() => void)[] = [];
  first.mockImplementation(({ lnid }) => new Promise((done) => answers.push(() => done([notice(lnid)]))));
  const readings = [readNotices(true, a, 'remote'), readNotices(true, b, 'remote')];
  await new Promise((done) => setTimeout(done));
  for (const answer of answers.reverse()) answer();
  await Promise.all(readings);
  expect(shown()).toEqual(['b', 'b 2']);
  const late = readNotices(true, a);
  await new Promise((done) => setTimeout(done));
  store.dispatch(appActions.clearAccount());
  answers.at(-1)?.();
  await late;
  expect(store.getState().notice.noticeList).toBeUndefined();
});

test('a late read of a previous network does not replace the notices on screen', async () => {
  const leave = holdVisit('b', true);
  await readNotices(true, b, 'remote');
  await readNotices(true, a, 'remote');
  await readNotices(true, b, 'local');
  expect(shown()).toEqual(['b 1', 'b 2']);
  leave();
  await readNotices(true, a, 'remote');
  expect(shown()).toEqual(['a 1', 'a 2']);
});

test('the badge adds up what could be counted', async () => {
  const badge = () => store.getState().app.diagnosisInfoNums;
  const count = jest.fn().mockResolvedValue({ success: true, msg: '', totalCount: 3 });
  addGlobleNoticeHandler('counted', undefined, count);
  addGlobleNoticeHandler('broken', undefined, async () => Promise.reject(new Error('no line')));
  await getGlobleNoticeNums();
  expect(badge()).toBe(3);
  count.mockResolvedValue({ success: false, msg: '' });
  await getGlobleNoticeNums();
  expect(badge()).toBe(3);
  const refusals = [
    getGlobleNotice(1, 10, {}, 'counted'),
    deleteGlobleNotice(1, 'counted'),
    deleteGlobleNotice(1, 'none'),
  ];
  expect((await Promise.all(refusals)).map(({ success }) => success)).toEqual([false, false, false]);
});

test('a slow kind delays no other, and a failure differs from an empty kind', async () => {
  const parts: unknown[][] = [];
  let answer = () => {};
  const slow = () => new Promise<never>((_, reject) => (answer = () => reject(new Error('no line'))));
  addGlobleNoticeHandler('counted', undefined, async () => ({ success: false, msg: '', absence: 'none' }));
  addGlobleNoticeHandler('broken', undefined, slow);
  addGlobleNoticeHandler('last', undefined, async () => ({ success: true, msg: '', totalCount: 1 }));
  const known = [{ success: true, msg: '', id: 'counted' }];
  const counting = countNotices(known, (counts) => {
    parts.push(counts.map(({ success, absence }) => absence ?? success));
  });
  await new Promise((done) => setTimeout(done));
  answer();
  await counting;
  expect([parts[0], ...parts.slice(-2)]).toEqual([
    [true, 'pending', 'pending'],
    ['none', 'pending', true],
    ['none', false, true],
  ]);
});

test('the last notices of a source are returned only for the current mode', async () => {
  first.mockResolvedValue([notice('x')]);
  second.mockResolvedValue([]);
  await getAllNotices(true, a, 'remote');
  expect(names(getLastNoticeList('first').noticeList)).toEqual(['x']);
  expect(getLastNoticeList('second')).toEqual({ success: false, noticeList: [] });
  expect(getLastNoticeList('first', 'local')).toEqual({ success: false, noticeList: [] });
  expect(getLastNoticeList('none')).toEqual({ success: false });
});
