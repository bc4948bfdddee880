import { goBackToPage } from '#/core/helpers/goBack';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { chooseHome } from '../project/homes/currentHome';

/** Ends the setup at the home page, which shows this home. */
export const openHome = (network?: NetworkRecord) => {
  if (network) chooseHome(network);
  goBackToPage(undefined, 'HomeTabs');
};
