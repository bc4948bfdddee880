import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import type { EventRecord } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { normalizeRecordParams } from '#/core/telemetry/recordParams';
import { isSecretName, MASK, withoutSecrets } from '#/core/telemetry/secretFields';
import { analytics } from '#/platform/analytics';

type Fields = Record<string, unknown>;

let previousItem = { name: 'first', time: Date.now() };
let network = { lnid: '0', sn: '' };

/**
 * Returns the fields that are reported with an event or page, without secrets: its own, the name of the event or page
 * before it, and the time since then. Remembers this one for the next call.
 */
const addPreviousItem = (name: string, fields: Fields): Fields => {
  const now = Date.now();
  const { name: lastName, time } = previousItem;
  previousItem = { name, time: now };
  const publicFields = Object.entries(fields).map(([key, value]) => [
    key,
    isSecretName(key) ? MASK : withoutSecrets(value),
  ]);
  return {
    interval: now - time,
    last: lastName,
    next: 'unknown',
    currentTimeStamp: now,
    ...Object.fromEntries(publicFields),
  };
};

const attributesOf = <A>(
  { myFunc }: EventRecord<A>,
  arg: A | undefined,
  furtherFields: object | null | undefined,
): Fields => {
  const record = withoutSecrets(myFunc(arg));
  return { ...record, recordName: record.name, ...normalizeRecordParams(furtherFields ?? {}) };
};

/** Tracks an event of the catalogue. The extra parameters may be whole records: they are flattened. */
export const trackEvent = <A>(event: EventRecord<A>, arg?: NoInfer<A>, furtherFields?: object | null) => {
  analytics.track(event.funcType, addPreviousItem(event.funcType, attributesOf(event, arg, furtherFields)));
};

export const startTrackEvent = <A>({ funcType }: EventRecord<A>) => analytics.startTimed(funcType);

export const endTrackEvent = <A>(event: EventRecord<A>, arg?: NoInfer<A>, furtherFields?: object | null) => {
  analytics.endTimed(event.funcType, addPreviousItem(event.funcType, attributesOf(event, arg, furtherFields)));
};

/** Tracks an event that a web page reports. */
export const trackH5Event = (name: string, fields?: object | null, furtherFields?: object | null) => {
  analytics.track(
    name,
    addPreviousItem(name, { ...withoutSecrets(fields), ...normalizeRecordParams(furtherFields ?? {}) }),
  );
};

/** Tracks a page that is being entered. Call it once for each change of route. */
export const trackPage = (routeName: string, params: Fields = {}) => {
  const { lnid, mainDeviceSn } = params;
  if (lnid) network = { ...network, lnid: `${lnid}` };
  if (mainDeviceSn) network = { ...network, sn: `${mainDeviceSn}` };
  if (previousItem.name.startsWith('Page')) {
    collectPTechData(
      { uuid: getCreateNetUuid(), eventName: 'SCENE_SUB_CONF', code: 0, msg: '场景化配置子页面事件', ...network },
      { pageKey: previousItem.name, startTime: previousItem.time, endTime: Date.now() },
    );
  }
  analytics.track(routeName, addPreviousItem(routeName, params));
};

export const setUserProfile = (userId: string, properties?: object | null) =>
  analytics.identify(userId, { ...withoutSecrets(properties) });

/** Callers use these, but the analytics service has nothing of the kind. */
const ignore = (..._details: unknown[]) => {};
export const trackPageEnd = ignore;
export const clearUserProfile = ignore;
export const setConversionVar = ignore;
export const recordError = ignore;
