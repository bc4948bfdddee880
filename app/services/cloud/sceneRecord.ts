import { appUtil } from '#/core/helpers/appUtil';
import { getTimeStamp } from '#/core/helpers/time';
import { kvStorage } from '#/core/storage/kvStorage';
import { type AppFields, appPost } from '#/services/cloud/appPlatform';

/** How a network was configured as a scene. */
export type SceneConfigRecord = {
  lnid?: string;
  scene?: string;
  configTime?: number;
  /** Whether the cloud has the record. If not, it is sent again later. */
  hasUpload?: boolean;
};

export const readSender = (version: number): AppFields => {
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  return { staId, version, accountId: nimboAuth?.account ?? '', userFlag: nimboAuth?.userFlag ?? '' };
};

/** Returns the newer record: an upload that ends late must not replace a later configuration. */
const newerOf = (record: SceneConfigRecord, otherRecord: SceneConfigRecord) =>
  (record.configTime ?? 0) > (otherRecord.configTime ?? 0) ? record : otherRecord;

const keepLocally = (record: SceneConfigRecord) =>
  kvStorage
    .update<SceneConfigRecord[]>('localSceneCfgList', (list = []) =>
      list.some(({ lnid }) => lnid === record.lnid)
        ? list.map((otherRecord) => (otherRecord.lnid === record.lnid ? newerOf(otherRecord, record) : otherRecord))
        : [...list, record],
    )
    .catch((error) => console.log('a scene record could not be kept', error));

type SceneDocument = { lnid: string; configTime: number; sceneConfig: SceneConfigRecord };

/**
 * Sends the cloud what a network was set up with, and keeps it on the phone, with a mark whether the cloud has accepted
 * it (`hasUpload`).
 */
export const setNetworkSceneConfig = async (
  record: SceneConfigRecord = {},
  version = 3,
): Promise<{ success: boolean; msg: string } | undefined> => {
  const { lnid } = record;
  if (!lnid) {
    console.log('a scene record without a network is not sent');
    return undefined;
  }
  const scene = record.scene ?? '';
  record.configTime ??= getTimeStamp();
  const document: SceneDocument = { lnid, configTime: record.configTime, sceneConfig: record };
  const config = JSON.stringify(document);
  const body: AppFields = { ...readSender(version), scene, config };
  const { success, msg } = await appPost(body, '/ovraapp/app2/sceneConfig/upsertConfig', {}, 15000, false);
  record.hasUpload = success;
  void keepLocally({ ...record });
  return { success, msg };
};
