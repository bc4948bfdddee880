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
};

const CACHE_KEY = 'perfCache';
const MAX_RECORDS = 101;

let records: PerfRecord[] = [];
let isChanged = false;
let timer: ReturnType<typeof setTimeout> | undefined;
let isUploading = false;

type StoredRecords = { data: PerfRecord[] };

const load = async () => {
  try {
    const storedText = await kvStorage.readData<string>(CACHE_KEY).catch(() => undefined);
    if (!storedText) return;
    const { data }: StoredRecords = JSON.parse(new TextDecoder().decode(fromBase64(storedText)));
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
  if (!isChanged) return;
  isChanged = false;
  kvStorage.save(CACHE_KEY, textToBase64(JSON.stringify({ data: records } satisfies StoredRecords))).catch(() => {});
};

/** Saves once for several changes, a second after the last. */
const scheduleSave = () => {
  isChanged = true;
  clearTimeout(timer);
  timer = setTimeout(save, 1000);
};

const textOrEmpty = (value: unknown) => (typeof value === 'string' ? value : '');

/** Records one step of a long flow, such as the creation of a network. */
export const collectPTechData = (fields: Record<string, unknown>, data: Record<string, unknown> = {}) => {
  const publicFields = withoutSecrets(fields);
  if (records.length >= MAX_RECORDS) records.shift();
  records.push({
    ...publicFields,
    id: getUUID(),
    time: Date.now(),
    lnid: textOrEmpty(publicFields.lnid) || '0',
    sn: textOrEmpty(publicFields.sn),
    code: typeof publicFields.code === 'number' ? publicFields.code : 0,
    msg: textOrEmpty(publicFields.msg),
    data: { ...withoutSecrets(data) },
  });
  scheduleSave();
};

/** Sends the recorded times that operations have taken to the cloud, and then deletes them here. Never throws. */
export const uploadPerfProcesses = async (): Promise<void> => {
  await perfLoading;
  if (!records.length || isUploading || !outside.commonPost) {
    console.log('no upload of performance records', records.length, isUploading);
    return;
  }
  isUploading = true;
  try {
    const eventList = [...records];
    const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
    const body = { eventList, staId, account: nimboAuth?.account ?? '' };
    const path = '/nimbolog/api/upload/measure/data/app';
    const { code, msg } = await outside.commonPost(Urls.perfHost, path, body, {}, 30000, false);
    if (code !== 0) throw new Error(msg);
    // More may have been recorded meanwhile.
    const lastSentIndex = records.findIndex(({ id }) => id === eventList.at(-1)?.id);
    if (lastSentIndex >= 0) {
      records = records.slice(lastSentIndex + 1);
      scheduleSave();
    }
  } catch (error) {
    console.log('performance records not sent', error);
  } finally {
    isUploading = false;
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
