import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type DeviceLog, getDevConfigState } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';
import { cloudNow } from '#/services/cloud/transport';

const PAGE_SIZE = 100;
/** The cloud may have begun a little before the phone noted the time. */
const EARLY_START_MS = 20_000;

/**
 * Returns the commands that the cloud has sent to the devices since a time on the phone's clock, or undefined if the
 * cloud has none. Throws if the cloud doesn't answer.
 */
export const readCommands = async (network: NetworkRecord, startedAt: number): Promise<DeviceLog[] | undefined> => {
  const startedAtInCloud = startedAt + cloudNow() - Date.now() - EARLY_START_MS;
  const commands = new Map<DeviceLog['id'], DeviceLog>();
  for (let page = 0; ; page++) {
    const reply = await callInTenant(network, () =>
      getDevConfigState(network.nimboGroupId, { page, perPage: PAGE_SIZE }),
    );
    if (!reply.success) throw new Error(reply.msg);
    const { execDevLogs, count } = reply.data ?? {};
    if (!execDevLogs || !count) return undefined;
    const newCommands = execDevLogs.filter(({ createTime }) => createTime > startedAtInCloud);
    for (const command of newCommands) commands.set(command.id, command);
    // The newest come first.
    if (newCommands.length < PAGE_SIZE) return [...commands.values()];
  }
};
