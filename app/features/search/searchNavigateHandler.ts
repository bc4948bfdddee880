import { openWebPage } from '#/components/web/openWebPage';
import { toast } from '#/core/helpers/toast';
import { navigateByName } from '#/core/navigation';
import { getOpMap } from '#/core/routes';
import { I18n } from '#/core/text/I18n';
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
  [parameter: string]: unknown;
};

/** Opens what a search result names; a project opens as it does from the list of projects. */
export const searchNavigateHandler = async (request: SearchRequest): Promise<void> => {
  const { openMode, pageName, ...params } = request;
  if (!pageName) return;
  if (openMode === 'local') {
    const failure = I18n.t('Search.navigateFail');
    if (params.network) openFoundProject(params.network, failure);
    // A result leads only to screens that can be found.
    else if (!getOpMap().has(pageName) || !navigateByName(pageName, params)) toast.show(failure, 3000);
    return;
  }
  if (!isWebAddress(pageName)) return;
  if (openMode === 'webview') return openWebPage(typeof params.title === 'string' ? params.title : '', pageName, 'msg');
  if (openMode !== 'outer') return;
  try {
    const url = withSession(pageName);
    if (await canOpenLink(url)) await openLink(url);
  } catch {
    // Nothing on the phone takes it.
  }
};
