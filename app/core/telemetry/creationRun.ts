import { getUUID } from '#/core/helpers/ids';

let run: { id: string; start: number } | undefined;

/** Begins a run of network creation, whose id and start go into its performance records and events. */
export const setCreateNetUuid = (start: number) => {
  run = { id: `${getUUID()}_${start}`, start };
};

export const getCreateNetUuid = () => run?.id;
export const getCreateNetTime = () => run?.start;
