import { formatDevMac, formatMac } from '#/core/helpers/mac';
import { type CloudRequest, type CloudResult, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** When a client may use the internet and when not. */
export type AccessCtrlRule = {
  type: 'single' | 'cycle';
  ruleName: string;
  uuid?: string;
  target: 'REJECT' | 'ACCEPT';
  /** "mac": the client is known by its address. */
  by?: string;
  mac: string;
  /** From where to where: "lan" and "wan". */
  src?: string;
  dest?: string;
  /** Empty: any. */
  srcIP?: string;
  destIP?: string;
  srcPort?: string;
  destPort?: string;
  proto?: string;
  /** The name of a saved schedule, or "SELF_DEFINED" if the rule has its own `time`. */
  tmngtName: string;
  /** By day ("sun" …): ranges of "hh:mm" to "hh:mm". */
  time?: Record<string, [start: string, end: string][]>;
};

/** All rules of a network. They are written together. */
export type AccessCtrlConfig = {
  version: string;
  configId: string;
  configTime: string;
  currentTime: string;
  list: AccessCtrlRule[];
};

type AccessAnswer = CloudResult<{ info: AccessCtrlConfig }>;

const read = cloudCall(
  (address: string, macList: string[]): CloudRequest<{ info: AccessCtrlConfig }> => ({
    method: 'POST',
    route: address,
    data: { macList: macList.map(formatMac) } satisfies { macList: string[] },
    mayLack: ['info.list'],
  }),
);

export const createRulesReader =
  (address: (groupId: GroupId) => string) =>
  async (groupId: GroupId, macList: string[] = [], clientListMacs = false): Promise<AccessAnswer> => {
    const reply = await read(address(groupId), macList);
    if (clientListMacs) for (const rule of reply.info?.list ?? []) rule.mac = formatDevMac(rule.mac);
    return reply;
  };

const rules = (groupId: GroupId) => route`/service/api/ovra/conf/group/${groupId}/accessCtrl?access_token=`;

/** The rules for these clients, or for all. `clientListMacs`: with MACs in the format of the cloud's client lists. */
export const getAccessCtrl = createRulesReader(rules);

const write = cloudCall((groupId: GroupId, data: Partial<AccessCtrlConfig>) => ({
  method: 'PUT',
  route: rules(groupId),
  data,
}));

/** Replaces all rules. Puts their MACs into the format of this service, in the caller's document too. */
export const setAccessCtrl = (groupId: GroupId, document: Partial<AccessCtrlConfig>): Promise<CloudResult> => {
  for (const rule of document.list ?? []) rule.mac = formatMac(rule.mac);
  return write(groupId, document);
};
