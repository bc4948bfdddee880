import { openWebPage } from '#/components/web/openWebPage';
import { isOpenToAll } from '#/components/web/requests/openPage';
import { plainScreens, screensFor } from '#/components/web/requests/plainScreens';
import { toast } from '#/core/helpers/toast';
import { navigateByName } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { askToSignIn } from '#/features/userCenter';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { canOpenLink, openLink } from '#/platform/links';
import { isWebAddress } from '#/services/cloud/cloudAddress';
import { withSession } from '#/services/cloud/pageSession';
import { openFoundProject } from './projectOpener';

export type SearchRequest = {
  openMode?: string;
  pageName?: string;
  title?: unknown;
  network?: NetworkRecord;
  localOnly?: boolean;
  fromNimbo?: boolean;
  index?: number;
};

/**
 * Opens what a search result or a notice names: a project, a screen of the application or a web page. Returns false if
 * it can't be opened, or if the user has to sign in first.
 */
export const searchNavigateHandler = async (request: SearchRequest): Promise<boolean> => {
  const { openMode, pageName, ...params } = request;
  if (!pageName) return false;
  if (openMode === 'local') {
    const failure = I18n.t('Search.navigateFail');
    if (params.network) {
      // Takes some time, and tells the user itself if it fails.
      openFoundProject(params.network, failure);
      return true;
    }
    const needsLogin = plainScreens.get(pageName) && !store.getState().app.nimboAuth;
    if (needsLogin) {
      askToSignIn('notice.signInToOpen');
      return false;
    }
    const isOpen = isOpenToAll(pageName) && screensFor(pageName).some((name) => navigateByName(name, params));
    if (!isOpen) toast.show(failure, 3000);
    return isOpen;
  }
  if (!isWebAddress(pageName)) return false;
  if (openMode === 'webview') {
    openWebPage(typeof params.title === 'string' ? params.title : '', pageName, 'msg');
    return true;
  }
  if (openMode !== 'outer') return false;
  try {
    const url = withSession(pageName);
    if (!(await canOpenLink(url))) return false;
    await openLink(url);
    return true;
  } catch {
    // No application on the phone opens it.
    return false;
  }
};
