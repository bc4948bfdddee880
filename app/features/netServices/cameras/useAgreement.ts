import { useWrite } from '#/core/changes/useWrite';
import { navigate } from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { hasAgreed } from './recorders';

/** Runs an action that has the cloud sign in to recorders: at once, or after the user has agreed to that. */
export const useAgreement = (network: NetworkRecord) => {
  const check = useWrite(
    // If the agreement can't be read, ask for it again.
    async (action: () => void) => ({ go: action, isGiven: await hasAgreed(network).catch(() => false) }),
    [],
    ({ go, isGiven }) => (isGiven ? go() : navigate('NvrUserAgreement', { network, cb: go })),
  );
  return { run: check.run, isBusy: check.isBusy };
};
