import { useWrite } from '#/core/useWrite';
import { setBlocked } from '#/model/clients/blackList';
import { entryOf, type MacEntry } from '#/model/clients/staFilter';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ensureWritable } from '../../shared/ensureWritable';
import { updateScenePage } from '../../shared/links';

/** Takes clients off the home's Wi-Fi, or lets them in again. */
export const useBlock = (network: NetworkRecord, onDone: (isBlocked: boolean) => void) =>
  useWrite(
    async (clients: MacEntry[], isBlocked: boolean) => {
      await ensureWritable(network);
      for (const { mac, name } of clients) {
        const { success, msg } = await setBlocked(network, true, entryOf(mac, name), isBlocked);
        if (!success) throw new Error(msg);
      }
      updateScenePage();
      return isBlocked;
    },
    ['staFilter', `${network.lnid}`],
    onDone,
  );
