import { commonDelay } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { isWebAddress } from '#/services/cloud/cloudAddress';
import { RequestError } from '#/services/RequestError';
import { getShareCount } from './getShareCount';
import { onLinkKnowledge } from './openOutside';
import { logIn, toAppPages } from './openPage';
import { _onUpgradeNetPress, gotoOptimizeNet } from './optimizeNetwork';
import { type Fields, type PageHost, textOf } from './PageHost';
import { _downLoadFile, sharePlan, shareProduct, shareSpreadsheet, shareWx, shareWxImgFile } from './shareMessages';
import { _onUploadMultiImgPress } from './uploadPictures';

const showImg = (host: PageHost, { imgUrlArray, extendParams }: Fields) => {
  const urls = Array.isArray(imgUrlArray) ? imgUrlArray.filter(isWebAddress) : [];
  host.showPictures(urls, (extendParams as object) ?? undefined);
};

const setAppBack = async (host: PageHost, { backOr }: Fields) => {
  if (backOr) return;
  await commonDelay(500);
  host.hideBack();
};

type Work = (host: PageHost, fields: Fields) => unknown;

/**
 * The requests that a page may send. A message names one as `command`, with its fields in `payload`, or as `type`, with
 * its fields beside it.
 */
const requests = new Map<string, Work>(
  Object.entries({
    downLoadFile: _downLoadFile,
    excel: shareSpreadsheet,
    getShareCount,
    gotoOptimizeNet,
    login: logIn,
    onLinkKnowledge,
    product: shareProduct,
    reload: (host) => host.reload(),
    setAppBack,
    share: sharePlan,
    shareWx,
    shareWxImgFile,
    showImg,
    toAppPages,
    uploadMultiImg: _onUploadMultiImgPress,
    upgradeNet: _onUpgradeNetPress,
  } satisfies Record<string, Work>),
);

/**
 * Does what a web page asks the application for, if it knows the request. `text`: the page's message, with a `command`
 * and its `payload`. Tells the user if it fails.
 */
export const answerPage = async (host: PageHost, text: string): Promise<void> => {
  let message: Fields;
  try {
    message = JSON.parse(text);
  } catch {
    return;
  }
  if (typeof message !== 'object' || message === null) return;
  const { command, payload, ...fields } = message;
  const work = requests.get(textOf(command ?? message.type));
  if (!work) return console.warn('a page asked for something unknown:', textOf(command ?? message.type).slice(0, 40));
  // Without a payload, it would hide the back button.
  if (command === 'setAppBack' && !payload) return;
  try {
    await work(host, command === undefined ? fields : ((payload ?? {}) as Fields));
  } catch (error) {
    host.busy('');
    console.warn('a page could not be served', error);
    toast.showCenterTips(error instanceof RequestError ? error.message : '');
  }
};
