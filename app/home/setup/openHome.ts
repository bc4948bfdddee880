import { goBackToPage } from '#/core/helpers/goBack';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { showNewHome } from '../shared/links';

/** Ends the setup at the home page, which shows this home. */
export const openHome = (network?: NetworkRecord) => {
  if (network) showNewHome(network);
  goBackToPage(undefined, 'HomeTabs');
};
