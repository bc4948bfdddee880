import { type PortSettings, putPorts, putPortsGroup } from '#/services/switch/cloud/ports';

/** Writes settings through the cloud, to ports or to all members of a group. */
export const putPortsAll = async (settings: PortSettings, sn: string, aggregateId?: number | string) => {
  const isGroup = aggregateId !== undefined && aggregateId !== '' && Number(aggregateId) !== -1;
  const { code, msg } = await (isGroup ? putPortsGroup(settings, sn, aggregateId) : putPorts(settings, sn));
  return { code, msg };
};
