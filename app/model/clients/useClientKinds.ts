import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getTypesNum } from '#/services/switch/cloud/ports';

/** What a client, or whatever is linked to a port, can be. */
export const useClientKinds = (network: NetworkRecord) => useRead(['clientKinds'], () => atCloud(network, getTypesNum));
