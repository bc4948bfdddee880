/*
 * Answers a page's request for the browser: replies to the page, checks the address, then opens it
 * or shows the user a notice.
 */
import { tell } from '#/components/overlay/tell';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { canOpenLink, openLink } from '#/platform/links';
import { isCloudAddress, isWebAddress } from '#/services/cloud/cloudAddress';
import { withoutLogin } from '../../share/withoutLogin';
import { type Fields, type PageHost, textOf } from './PageHost';

/** Opens a web address in the phone's browser. Only addresses of the cloud keep the login. */
export const onLinkKnowledge = async (host: PageHost, { url }: Fields) => {
  host.tell({
    command: 'setBrowserOpen',
    payload: { key: 'browserOpen', title: I18n.t('sellPoint.browseOpen') },
  });
  // A missing or wrongly typed `url` becomes "", which fails the check below and ends in the
  // notice.
  const address = textOf(url);
  try {
    if (!isWebAddress(address) || !(await canOpenLink(address)))
      return tell('common.notice', I18n.t('sellPoint.noSupportBrowse'));
    // Without `await`, a rejected opening would escape this `catch`.
    await openLink(isCloudAddress(address) ? address : withoutLogin(address));
  } catch (error) {
    tell('common.notice', sentences(I18n.t('sellPoint.videoBrowseError'), (error as Error).message));
  }
};
