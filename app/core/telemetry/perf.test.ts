import { kvStorage } from '#/core/storage/kvStorage';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type * as Perf from '#/core/telemetry/perf';

type Upload = { eventList: Perf.PerfRecord[]; staId: string; account: string };

const commonPost = jest.fn();
let perf: typeof Perf;

/** The module as after a restart, with what was stored before. */
const restart = async () => {
  jest.isolateModules(() => {
    jest.doMock('#/core/storage/kvStorage', () => ({ kvStorage }));
    jest.doMock('#/core/store/store', () => ({ store }));
    require('#/core/telemetry/outside').connectTelemetry({ commonPost });
    perf = require('#/core/telemetry/perf');
  });
  await perf.perfLoading;
};

const upload = async (code = 0): Promise<Upload | undefined> => {
  commonPost.mockReset().mockResolvedValue({ code, msg: 'refused' });
  await perf.uploadPerfProcesses();
  return commonPost.mock.calls[0]?.[2];
};

const untilSaved = () => new Promise((resolve) => setTimeout(resolve, 1100));

beforeEach(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await kvStorage.save('perfCache', undefined);
  await restart();
});
afterEach(() => jest.restoreAllMocks());

describe('performance records', () => {
  test('are completed, stored once for a burst, and found again after a restart', async () => {
    const save = jest.spyOn(kvStorage, 'save');
    perf.collectPTechData({ lnid: 5, id: 'mine', eventName: 'SCENE_SUB_CONF' });
    for (let i = 0; i < 9; i++) perf.collectPTechData({ lnid: '7', code: i }, { step: i });
    await untilSaved();
    expect(save).toHaveBeenCalledTimes(1);
    await restart();
    const request = await upload();
    expect(request?.eventList).toHaveLength(10);
    expect(request?.eventList[0]).toMatchObject({ lnid: '0', sn: '', code: 0, msg: '', data: {} });
    expect(request?.eventList[0]?.id).not.toBe('mine');
    expect(request?.eventList[9]).toMatchObject({ lnid: '7', code: 8, data: { step: 8 } });
  });

  test('stay until the cloud has taken them, and no longer', async () => {
    perf.collectPTechData({ msg: 'first' });
    expect((await upload(1))?.eventList).toHaveLength(1);
    commonPost.mockReset().mockImplementation(async () => {
      perf.collectPTechData({ msg: 'meanwhile' });
      return { code: 0 };
    });
    await Promise.all([perf.uploadPerfProcesses(), perf.uploadPerfProcesses()]);
    expect(commonPost).toHaveBeenCalledTimes(1);
    expect((await upload())?.eventList.map(({ msg }) => msg)).toEqual(['meanwhile']);
    expect(await upload()).toBeUndefined();
  });

  test('never grow beyond 101, and name the phone and the account', async () => {
    for (let i = 0; i < 120; i++) perf.collectPTechData({ code: i });
    store.dispatch(appActions.setNimboAuth({ account: 'me@example.com', userFlag: 'u1', key: 'k' }));
    const request = await upload();
    expect(request?.eventList.map(({ code }) => code)).toEqual(Array.from({ length: 101 }, (_, i) => i + 19));
    expect(request).toMatchObject({ account: 'me@example.com', staId: store.getState().app.phoneMac });
    expect(request?.staId).toBeTruthy();
  });
});
