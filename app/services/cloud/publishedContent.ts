import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import {
  type CloudRequest,
  cloudCall,
  DEFAULT_PROXY_TIMEOUT,
  failed,
  failText,
  type Reply,
} from '#/services/cloud/cloudCall';
import { getS2b2cUrl, getTrueNameHost } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';
import { commonPost } from '#/services/cloud/transport';

// What the cloud's editors write.

/** `img` is a path on the version 4 platform. */
export type DemoBanner = { url: string; img: string; title: string };

export type ContentQuery = { staId: string; id: string; version: number; scene: string };

/** The banner that leads to the demonstration. `netErr`: the cloud was not reached. */
export const getValueImg = cloudCall(
  (): CloudRequest<{ data: { list: DemoBanner[] }; netErr: boolean }> => ({
    via: 'nimbo4',
    method: 'POST',
    route: Urls.nimbo4Path.getUserXy(),
    data: {
      staId: appUtil._getStaIdAndNimboAuth().staId,
      id: '114',
      version: 4,
      scene: 'demobanner',
    } satisfies ContentQuery,
    failure: { netErr: true },
  }),
  ({ data, netErr }) => ({ data: (data?.list?.[0] ?? {}) as Partial<DemoBanner>, netErr }),
);

/** An article, a film or a plan; `details` depends on its type. */
export type Material = {
  mId: string | number;
  type: string;
  /** The key of the service that it belongs to. */
  route: string;
  title: string;
  // biome-ignore lint/suspicious/noExplicitAny: every type of material has details of its own
  details: any;
};

/** The page that plays a film. */
export const filmAddress = ({ mId, type }: Pick<Material, 'mId' | 'type'>) =>
  withFields(`${getS2b2cUrl()}/#/casePush/videoCommonPlay`, {
    accountId: getSession().account,
    mId,
    type,
    hideShareAndSwiper: true,
  });

const EDITOR_ACCOUNT = '11000000000';

type MaterialQuery = {
  creator: string;
  mTypes: string[];
  includeReprint: boolean;
  limit: number;
  offset: number;
};

/**
 * Reads a page of the articles and films that the maker's editors have published. `types`: only those of these kinds.
 * Never throws.
 */
export const getMaterialQuery = async (
  types: string[] = [],
  paging: { limit?: number; offset?: number } = {},
): Promise<Reply<{ results: Material[] }>> => {
  const query: MaterialQuery = {
    creator: EDITOR_ACCOUNT,
    mTypes: types,
    includeReprint: true,
    limit: 10,
    offset: 0,
    ...paging,
  };
  try {
    return await commonPost(getTrueNameHost(), '/material/query', query, {}, DEFAULT_PROXY_TIMEOUT, false);
  } catch (error) {
    console.log('material not read:', failed(error).msg);
    return failText('utils.getMaterialFail');
  }
};
