import { fromBase64, textToBase64 } from '#/core/base64';
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { getUUID } from '#/core/helpers/ids';
import { kvStorage } from '#/core/storage/kvStorage';
import { outside } from '#/core/telemetry/outside';
import { withoutSecrets } from '#/core/telemetry/secretFields';

export type PerfRecord = {
  id: string;
  time: number;
  lnid: string;
  sn: string;
  code: number;
  msg: string;
  data: Record<string, unknown>;
  [field: string]: unknown;
};

const CACHE_KEY = 'perfCache';
const MAX_RECORDS = 101;

let records: PerfRecord[] = [];
let changed = false;
let timer: ReturnType<typeof setTimeout> | undefined;
let uploading = false;

const load = async () => {
  try {
    const stored = await kvStorage.readData<string>(CACHE_KEY).catch(() => undefined);
    if (!stored) return;
    const { data }: { data: PerfRecord[] } = JSON.parse(new TextDecoder().decode(fromBase64(stored)));
    records.push(...data.slice(Math.max(0, records.length + data.length - MAX_RECORDS)));
  } catch (error) {
    console.log('performance records not loaded', error);
  }
};

/** Resolves when the stored records have been read, and is undefined then. */
export let perfLoading: Promise<void> | undefined = load().finally(() => {
  perfLoading = undefined;
});

const save = async () => {
  timer = undefined;
  await perfLoading;
  if (!changed) return;
  changed = false;
  kvStorage.save(CACHE_KEY, textToBase64(JSON.stringify({ data: records }))).catch(() => {});
};

/** Saves once for several changes, a second after the last. */
const scheduleSave = () => {
  changed = true;
  clearTimeout(timer);
  timer = setTimeout(save, 1000);
};

const text = (value: unknown) => (typeof value === 'string' ? value : '');

/** Records one step of a long flow, such as the creation of a network. */
export const collectPTechData = (fields: Record<string, unknown>, data: Record<string, unknown> = {}) => {
  const open = withoutSecrets(fields);
  if (records.length >= MAX_RECORDS) records.shift();
  records.push({
    ...open,
    id: getUUID(),
    time: Date.now(),
    lnid: text(open.lnid) || '0',
    sn: text(open.sn),
    code: typeof open.code === 'number' ? open.code : 0,
    msg: text(open.msg),
    data: { ...withoutSecrets(data) },
  });
  scheduleSave();
};

/** Sends the records, and deletes them once the cloud has them. Never fails. */
export const uploadPerfProcesses = async (): Promise<void> => {
  await perfLoading;
  if (!records.length || uploading || !outside.commonPost) {
    console.log('no upload of performance records', records.length, uploading);
    return;
  }
  uploading = true;
  try {
    const eventList = [...records];
    const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
    const body = { eventList, staId, account: nimboAuth?.account ?? '' };
    const path = '/nimbolog/api/upload/measure/data/app';
    const { code, msg } = await outside.commonPost(Urls.perfHost, path, body, {}, 30000, false);
    if (code !== 0) throw new Error(msg);
    const sent = records.findIndex(({ id }) => id === eventList.at(-1)?.id);
    if (sent >= 0) {
      records = records.slice(sent + 1);
      scheduleSave();
    }
  } catch (error) {
    console.log('performance records not sent', error);
  } finally {
    uploading = false;
  }
};

/** The flows still set these marks, but nothing reads them. */
const mark = (..._details: unknown[]) => {};
export const createProcess = mark;
export const beginStep = mark;
export const endStep = mark;
export const endProcess = mark;
export const upsertProcessPosition = mark;
export const upsertProcessLnid = mark;
