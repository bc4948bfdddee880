import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudResult, failed } from '#/services/cloud/cloudCall';
import { setStartZar } from '#/services/cloud/optimisation';
import { startKestroZar } from '#/services/device/zar';
import { askMainDevice, readAtDevice, readInCloud } from './readZar';

type StartResult = Pick<CloudResult, 'success' | 'msg' | 'isUnanswered'>;

const MAY_START = '02521000';

const refusals: Record<string, string> = {
  '02521001': 'zarMgr.tooMany',
  '02521002': 'zarMgr.tooFew',
};

const success = { success: true, msg: '' };
const failureOf = (msg?: string): StartResult => ({ success: false, msg: msg || I18n.t('zarMgr.setFail') });

const startAtDevice = async (network: NetworkRecord): Promise<StartResult> => {
  const { rcode } = (await readAtDevice(network, 'is_need_zar')) ?? {};
  if (rcode !== MAY_START) return failureOf(I18n.t(refusals[rcode] ?? 'zarMgr.cannotSet'));
  const { code, isUnanswered } = await askMainDevice(network, startKestroZar);
  return code === 0 ? success : { ...failureOf(), isUnanswered };
};

/** Returns why no run is needed. `checkRet` is an object or its JSON. */
const reasonIn = (checkRet: unknown): string | undefined => {
  try {
    const record = typeof checkRet === 'string' ? JSON.parse(checkRet) : checkRet;
    return record?.reason;
  } catch {
    return undefined;
  }
};

/**
 * Has the cloud start an optimisation of the Wi-Fi. Never throws: without `success`, `msg` says why it can't be started
 * or isn't needed.
 */
const startInCloud = async (network: NetworkRecord): Promise<StartResult> => {
  const { mainDeviceSn = '' } = network;
  try {
    await changeAtCloud(network, (groupId) => setStartZar(groupId, mainDeviceSn));
  } catch (error) {
    const { msg, isUnanswered } = failed(error);
    return { ...failureOf(sentences(I18n.t('zarMgr.setFail'), msg)), isUnanswered };
  }
  await commonDelay(1000);
  // Until the start has been processed, the state is "CMD_…".
  const state = await poll(
    () => readInCloud(network),
    ({ data }) => !`${data.status ?? ''}`.includes('CMD_'),
    { every: 1000, tries: 5 },
  );
  if (!state) return failureOf();
  const { checkRet, status } = state.data;
  return checkRet && status === 'NO_NEED' ? failureOf(reasonIn(checkRet)) : success;
};

/** Starts a run if one is needed. Never throws: check `success`. */
export const zarStartConfig = (network: NetworkRecord, fromNimbo: boolean): Promise<StartResult> =>
  (fromNimbo ? startInCloud : startAtDevice)(network);
