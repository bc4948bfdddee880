import { appUtil } from '#/core/helpers/appUtil';
import { outside } from '#/core/telemetry/outside';
import { isSecretField } from '#/core/telemetry/secretFields';

type Fields = Record<string, unknown>;

const isPrimitive = (value: unknown) => ['string', 'number', 'boolean'].includes(typeof value);

/** Turns route parameters and other records into flat attributes of an event, without secrets and nested records. */
export const normalizeRecordParams = (params: unknown, withUser = true): Fields => {
  if (typeof params !== 'object' || params === null) return {};
  const result: Fields = {};
  for (const [name, value] of Object.entries(params as Fields)) {
    if (!value || isSecretField(name, params)) continue;
    if (isPrimitive(value)) result[name] = value;
    else if (Array.isArray(value)) result[`${name}_len`] = value.length;
    else if (typeof value === 'object') {
      const record = value as Fields;
      if (name === 'network' || (record.syncNimboStatus && typeof record.syncNimboStatus === 'string')) {
        Object.assign(result, outside.buildNetworkRecord?.(record), { groupId: record.nimboGroupId });
      } else if (!name.includes('navaga')) {
        for (const [field, part] of Object.entries(record)) {
          if (isPrimitive(part) && !isSecretField(field, record)) result[`${name}_${field}`] = part;
        }
      }
    }
  }
  return withUser ? { ...result, ...appUtil.getUserInfo() } : result;
};
