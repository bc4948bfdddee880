/*
 * Turns what a page wants shared into a message and hands it to host.offerShare, which takes over
 * from there. Links and cards are built straight from the page's fields, while spreadsheets and
 * album pictures are first downloaded under a busy text. Paths for the page's files come from
 * downloadPath, both when a file is stored and when it is shared later, so the name that the page
 * was told leads back to the same file.
 */
import { tell } from '#/components/overlay/tell';
import { formatDateTime } from '#/core/helpers/format';
import { commonDelay } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { I18n, withUnit } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { isWebAddress } from '#/services/cloud/cloudAddress';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { getWebPages } from '#/services/cloud/webPages';
import { downloadImgCommon, pictureFile } from '../../media/downloadImgCommon';
import type { WechatShareMessage } from '../../share/shareToWechat';
import { downloadFile, downloadPath } from '../downloads';
import { type Fields, type PageHost, textOf } from './PageHost';

const imageFile = (path: string): WechatShareMessage => ({
  type: 'imageFile',
  title: I18n.t('home2.pngWeek'),
  description: 'share image file to time line',
  mediaTagName: 'email signature',
  imageUrl: path.startsWith('file:') ? path : `file://${path}`,
});

/** Returns the message for WeChat that a page describes. */
const messageOf = (fields: Fields, options: Fields): WechatShareMessage => {
  const { shareType, shareContent, savePath } = options;
  if (shareType === 'text') return { type: 'text', description: textOf(shareContent) || I18n.t('share.nothing') };
  // A page can share only files that it has downloaded.
  if (shareType === 'imageFile') return imageFile(downloadPath(savePath));
  // Any other share type, or none, becomes a link card. `||` makes an empty text take the default
  // too, which `??` wouldn't.
  return {
    type: 'news',
    title: textOf(fields.title) || I18n.t('components.businessCard'),
    description: textOf(fields.description) || I18n.t('components.myBusinessCard'),
    thumbImage: textOf(fields.thumbImage) || getWebPages().applicationPicture,
    webpageUrl: textOf(fields.url) || getWebPages().download,
    url: textOf(options.videoUrl),
  };
};

export const shareWx = (host: PageHost, fields: Fields) => {
  // Without options, the share type is undefined and messageOf builds the link card.
  const options = (fields.options ?? {}) as Fields;
  host.offerShare({ message: messageOf(fields, options), shareToType: textOf(options.shareToType) });
};

/** Puts a picture into the album and offers to share it. */
export const shareWxImgFile = async (host: PageHost, { url }: Fields) => {
  const path = pictureFile('shareImg');
  host.busy(I18n.t('common.uploading'));
  // The address is checked first, so nothing is fetched for anything but a web address, and both
  // failures end in the same tip.
  const isDownloaded = isWebAddress(url) && (await downloadImgCommon(url, path));
  await commonDelay(400);
  host.busy('');
  if (!isDownloaded) return toast.showCenterTips(I18n.t('uploadImg.selSourceImgFail'));
  await commonDelay(400);
  host.offerShare({ message: imageFile(path) });
};

/**
 * Fields are passed on without the defaults that messageOf fills in.
 */
export const shareProduct = (host: PageHost, { url, picUrl, title, details }: Fields) =>
  host.offerShare({
    kind: 'productShare',
    message: {
      type: 'news',
      webpageUrl: textOf(url),
      thumbImage: textOf(picUrl),
      title: textOf(title),
      description: textOf(details),
    },
  });

/**
 * The value is escaped so that signs such as `&` stay inside shareId.
 */
export const sharePlan = (host: PageHost, { value, projectName }: Fields) =>
  host.offerShare({
    kind: 'historyListShare',
    message: {
      type: 'news',
      webpageUrl: `${getNimbo4Url()}/admin/config/productPlanResult?shareId=${encodeURIComponent(textOf(value))}`,
      title: textOf(projectName),
      description: I18n.t('home.BoktaTip3'),
    },
  });

/** Downloads a plan's spreadsheet and offers to share it with a chat. */
export const shareSpreadsheet = async (host: PageHost, { value, projectName }: Fields) => {
  const path = downloadPath(`${textOf(projectName)}_${formatDateTime(new Date(), 'yyyyMMdd_hhmmss')}.xlsx`);
  const { success, msg } = await download(host, value, path);
  if (!success) return tell('common.notice', sentences(I18n.t('home.downloadFail'), msg));
  // The title is read back from the path, since downloadPath may have cut or shortened the name
  // that was asked for.
  host.offerShare({
    kind: 'projectExcelShare',
    shareToType: 'shareToSession',
    message: { type: 'file', title: path.split('/').at(-1), description: I18n.t('home.planDetail'), filePath: path },
  });
};

/**
 * Reports a refused address in the same form as a download's result, so callers handle both alike.
 * It returns before the busy text is set, so there is none to clear.
 */
const download = async (host: PageHost, url: unknown, path: string) => {
  if (!isWebAddress(url)) return { success: false, msg: I18n.t('common.noAccess') };
  host.busy('0 %');
  const result = await downloadFile(url, path, (percent) => host.busy(withUnit(percent, '%')));
  host.busy('');
  return result;
};

/** Downloads a file for the page, and tells it the file's name, by which it can share it. */
export const _downLoadFile = async (host: PageHost, { url, name }: Fields) => {
  // The address serves as the name only if the name is null or missing; an empty name is passed on
  // as it is.
  const path = downloadPath(name ?? url);
  // The page is told after the download has ended, also when it failed: `success` and `msg` come
  // from the result. It learns only the last part of the path, which it can send back as
  // `savePath`.
  host.tell({ type: 'downLoadFile', name: path.split('/').at(-1), ...(await download(host, url, path)) });
};
