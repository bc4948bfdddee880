import { type PortSettings, putPorts, putPortsGroup } from '#/services/switch/cloud/ports';

/** Writes settings through the cloud, to ports or to all members of a group. */
export const putPortsAll = async (settings: PortSettings, sn: string, aggregateId?: number | string) => {
  const isGroup = aggregateId !== undefined && aggregateId !== '' && Number(aggregateId) !== -1;
  const { success, code, msg, isUnanswered } = await (isGroup
    ? putPortsGroup(settings, sn, aggregateId)
    : putPorts(settings, sn));
  return { success, code, msg, ...(isUnanswered && { isUnanswered }) };
};
