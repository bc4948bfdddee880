/*
 * Searches products and quotes in the cloud's catalogue. `mallEngine` holds the shared course:
 * build the path, send the request, turn entries into results, and report a failure in the answer
 * instead of throwing it. The two engines below add only their path and the mapping of one entry.
 * Login data is read from the store at each search, so signing in or out takes effect without
 * registering the engines again.
 */
import dayjs from 'dayjs';
import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { route } from '#/services/cloud/cloudCall';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { withFields } from '#/services/cloud/pageSession';
import { nimbo4AIGet } from '#/services/cloud/transport';
import { firstWord, type SearchEngine, type SearchItem } from './SearchItem';

const TIMEOUT_MS = 10000;

type Product = { productName?: string; keywords?: string; title?: string; detailHtml?: string; pics?: string };
type Scheme = { id?: string | number; projectName?: string; createTime?: string | number; sceneId?: string | number };

type MallResult = Pick<SearchItem, 'name' | 'tags' | 'details'> & { link: string; picUrl: string };

/**
 * Returns a function that searches one class of entries in the cloud's catalogue, the mall: products or quotes. `pathFor`
 * returns the path of the request, or undefined if there is nothing to search. `resultOf` turns an entry into a search
 * result, which opens as a web page.
 */
const mallEngine = <T>(
  bigClass: string,
  pathFor: (word: string, limit: number, offset: number) => string | undefined,
  resultOf: (entry: T) => MallResult,
) =>
  (async (words, limit, offset) => {
    // Only the first word reaches the request, although `inputKeyword` below keeps them all.
    const path = pathFor(firstWord(words), limit, offset);
    // Nothing was asked, so the answer has no `error`. That tells it apart from a failed request,
    // which has one.
    if (!path) return { success: false, bigClass, items: [] };
    try {
      const { data } = await nimbo4AIGet<{ data?: T[] }>(path, {}, TIMEOUT_MS);
      // An answer without `data` counts as an empty list and still as a success.
      const items = (data ?? []).map((entry): SearchItem => {
        // The link and picture belong into `rst`. The remaining texts go to the top level of the
        // result.
        const { link, picUrl, ...texts } = resultOf(entry);
        return {
          ...texts,
          keywords: [],
          inputKeyword: words.join(' '),
          version: 1,
          bigClass,
          rstType: 'url',
          rst: { openMode: 'webview', link, picUrl, picMode: 'remote' },
        };
      });
      return { success: true, bigClass, items };
    } catch (error) {
      console.log('the mall could not be searched', bigClass, error instanceof Error ? error.message : error);
      // The error is returned, so the promise doesn't reject and the caller can still use what
      // other engines found.
      return { success: false, bigClass, items: [], error };
    }
  }) satisfies SearchEngine;

/**
 * The comma-separated keywords become tags, without empty ones: "indoor,,ceiling" gives "indoor"
 * and "ceiling", and missing or empty keywords give none. A product without pictures gets an empty
 * `picUrl`, for which the list shows an icon.
 */
export const productEngine = mallEngine<Product>(
  'product',
  (word, limit, offset) =>
    route`/api/v1/mall/open_prod_spu/search/list?fuzzy=${word}&order=true&sort=brandName&limit=${limit}&offset=${offset}`,
  ({ productName, keywords, title, detailHtml, pics }) => ({
    name: productName,
    tags: keywords?.split(',').filter(Boolean) ?? [],
    details: title,
    link: withFields(`${getS2b2cUrl()}/#/caseCenter/product/detail`, { url: detailHtml }),
    picUrl: pics ?? '',
  }),
);

/**
 * Without a login the path is undefined, so no request is sent. The name also serves as `details`,
 * which the list then leaves out as a repetition.
 */
export const schemeEngine = mallEngine<Scheme>(
  'scheme',
  // Quotes are only searched for a user who is signed in.
  (word, limit, offset) =>
    store.getState().app.nimboAuth
      ? route`/api/v1/mall/scheme_user_case/publish_list2?fuzzy=${word}&limit=${limit}&offset=${offset}`
      : undefined,
  ({ id, projectName, createTime, sceneId }) => {
    // Read again here because the user may have signed out while the request was running. The
    // fallback keeps the destructuring from throwing then.
    const { userFlag, key, account } = store.getState().app.nimboAuth ?? {};
    // A missing or zero `createTime` gives no tag, instead of a meaningless date.
    return {
      name: projectName,
      tags: createTime ? [labelled(I18n.t('projectV2.createTime'), dayjs(createTime).format('YYYY-MM-DD'))] : [],
      details: projectName,
      link: withFields(`${getS2b2cUrl()}/#/caseCenter/create/result`, {
        userFlag,
        accessKey: key,
        accountId: account,
        account,
        schemeId: id,
      }),
      picUrl: Urls.nimbo4 + route`/api/v1/um/ugc_material/get_file/mall_scene/${sceneId}`,
    };
  },
);
