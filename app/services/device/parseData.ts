/** The fields of devices' documents that hold lists. */
const LIST_FIELD =
  /list|^(?:neighbor|groupInfo|radiusServerAll|switchSlot|portInfo|diag_info|fault|rlst|ip_slots|secondary_ip|lpid|lan|wan|(?:channel|bandwidth)_\dG)$/i;

const isRecord = (value: unknown): value is Record<string, unknown> => !!value && typeof value === 'object';

/** Puts an empty list wherever a device has written one as an empty record. Changes `data` itself, and returns it. */
export const restoreLists = <T>(data: T): T => {
  if (!isRecord(data)) return data;
  for (const [name, value] of Object.entries(data)) {
    if (!isRecord(value)) continue;
    if (LIST_FIELD.test(name) && !Object.keys(value).length) (data as Record<string, unknown>)[name] = [];
    else restoreLists(value);
  }
  return data;
};

/** Returns the data of a device's reply, which may come as JSON text. */
// biome-ignore lint/suspicious/noExplicitAny: every module answers with data of its own
export const parseData = <T = any>(data: unknown): T =>
  (typeof data === 'string' && data ? restoreLists(JSON.parse(data)) : data) as T;
