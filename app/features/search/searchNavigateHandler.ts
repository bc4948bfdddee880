import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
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

/** A result leads only to screens that can be found, and to the answers. */
const isOpen = (pageName: string) => pageName === 'Faq' || getOpMap().has(pageName);

/** Opens what a search result names; a project opens as it does from the list of projects. */
export const searchNavigateHandler = async (request: SearchRequest): Promise<void> => {
  const { openMode, pageName, ...params } = request;
  if (!pageName) return;
  if (openMode === 'local') {
    if (params.network) openFoundProject(params.network);
    else if (isOpen(pageName)) navigate(pageName, params);
    else toast.show(I18n.t('Search.navigateFail'), 3000);
    return;
  }
  if (!isWebAddress(pageName)) return;
  const url = withSession(pageName);
  if (openMode === 'webview') {
    const title = typeof params.title === 'string' ? params.title : '';
    return navigate('OvraViewCommon', { title, key: 'msg', url });
  }
  if (openMode === 'outer' && (await canOpenLink(url))) await openLink(url).catch(() => {});
};
