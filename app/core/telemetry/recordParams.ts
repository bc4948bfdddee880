import { appUtil } from '#/core/helpers/appUtil';
import { outside } from '#/core/telemetry/outside';
import { isSecretField } from '#/core/telemetry/secretFields';

type Fields = Record<string, unknown>;

const isPrimitive = (value: unknown) => ['string', 'number', 'boolean'].includes(typeof value);

const isNetwork = (name: string, record: Fields) =>
  name === 'network' || (!!record.syncNimboStatus && typeof record.syncNimboStatus === 'string');

/** Returns the plain fields of a nested record, such as `device_mac` of `device`. */
const nestedFields = (name: string, record: Fields): Fields => {
  const fields = Object.entries(record).filter(([field, value]) => isPrimitive(value) && !isSecretField(field, record));
  return Object.fromEntries(fields.map(([field, value]) => [`${name}_${field}`, value]));
};

/** Returns the attributes that a parameter becomes. Of a list, only its length. */
const attributesOf = (name: string, value: unknown): Fields => {
  if (isPrimitive(value)) return { [name]: value };
  if (Array.isArray(value)) return { [`${name}_len`]: value.length };
  if (!value || typeof value !== 'object') return {};
  const record = value as Fields;
  if (isNetwork(name, record)) return { ...outside.buildNetworkRecord?.(record), groupId: record.nimboGroupId };
  return name.includes('navaga') ? {} : nestedFields(name, record);
};

/** Turns route parameters and other records into flat attributes of an event, without secrets. */
export const normalizeRecordParams = (params: unknown, withUser = true): Fields => {
  if (typeof params !== 'object' || params === null) return {};
  const attributes: Fields = {};
  for (const [name, value] of Object.entries(params as Fields)) {
    if (value && !isSecretField(name, params)) Object.assign(attributes, attributesOf(name, value));
  }
  return withUser ? { ...attributes, ...appUtil.getUserInfo() } : attributes;
};
