import { useWrite } from '#/core/changes/useWrite';
import { navigate } from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { hasAgreed } from './recorders';

/** Runs what needs the agreement to the cloud's signing in: at once, or when the user has agreed. */
export const useAgreement = (network: NetworkRecord) => {
  const ask = useWrite(
    // While nobody knows, it is asked for again.
    async (go: () => void) => ({ go, isGiven: await hasAgreed(network).catch(() => false) }),
    [],
    ({ go, isGiven }) => (isGiven ? go() : navigate('NvrUserAgreement', { network, cb: go })),
  );
  return { run: ask.run, isBusy: ask.isBusy };
};
