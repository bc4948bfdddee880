import { useRead } from '#/core/useRead';
import { readMakers } from './recorders';

/** The makers whose recorders the cloud can sign in to. */
export const useMakers = () => useRead(['recorderMakers'], async () => ({ makers: await readMakers() }));
