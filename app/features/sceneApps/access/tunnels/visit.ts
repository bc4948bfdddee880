import { tell } from '#/components/overlay/tell';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { clipboard } from '#/platform/clipboard';
import { canOpenLink, openLink } from '#/platform/links';
import { failed } from '#/services/cloud/cloudCall';
import type { ListedTunnel } from '#/services/cloud/customTunnels';

export const publicAddress = ({ localHost, localPort }: ListedTunnel) => `${localHost}:${localPort}`;

/** Copies the address for a computer's browser. */
export const copyAddress = async (target: ListedTunnel) => {
  const { name, localHost: ip, localPort: port } = target;
  const isCopied = await clipboard.setString(publicAddress(target)).then(
    () => true,
    () => false,
  );
  const text = isCopied ? 'remoteAccessTip' : 'remoteAccessError';
  tell(`smartScene.${isCopied ? 'copied' : 'notCopied'}`, I18n.t(`smartScene.${text}`, { name, ip, port }), [
    { text: I18n.t('common.gotit') },
  ]);
};

/** Opens the device's page in the phone's browser. */
export const openInBrowser = async (target: ListedTunnel, protocol: 'http' | 'https') => {
  const url = `${protocol}://${publicAddress(target)}/`;
  try {
    if (await canOpenLink(url)) await openLink(url);
    else tell('common.notice', I18n.t('home2.cannotOpen'));
  } catch (error) {
    tell('common.notice', sentences(I18n.t('sceneConfig.webOpenError'), failed(error).msg));
  }
};
