/*
 * Reads the user agreement, its version and whether the user accepted it, and records his
 * decision. The version that comes with the text is passed on when the decision is recorded, and
 * the status then reflects it. The texts for registration come by a separate road, where missing
 * ones become empty strings.
 */
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { I18n } from '#/core/text/I18n';
import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';
import type { ContentQuery } from './publishedContent';

/** `data.agree`: the user has accepted the latest version. */
export const getUserAgreementStatus = cloudCall(
  (): CloudRequest<{ data: { agree: boolean } }> => ({
    method: 'GET',
    route: '/service/api/agreement/latest_version/status?type=USER&access_token=',
  }),
);

/**
 * Goes the open way, without an access token, so the text can be read before anyone has signed in.
 */
export const getUserAgreementContent = cloudCall(
  (): CloudRequest<{ data: { content: string; version: string } }> => ({
    via: 'open',
    method: 'GET',
    route: '/service/api/agreement_no_auth/content/latest_version?type=USER',
  }),
);

/**
 * Also records a refusal, with `isAgreed` false. The whole decision travels in the query and the
 * body stays empty. Without `type` it concerns "USER", the same type that the two reading
 * functions above ask for.
 */
export const assignUserAgreement = cloudCall((isAgreed: boolean, version: string, type?: string) => ({
  method: 'POST',
  route: route`/service/api/agreement/action/assign?type=${type ?? 'USER'}&agree=${isAgreed}&version=${version}&access_token=`,
  data: {},
}));

/** Privacy policy (`yinsizhengce`) and user agreement (`yonghuxieyi`), shown at registration. */
type Agreements = { yinsizhengce: string; yonghuxieyi: string; title: string };

/**
 * Reads the user agreement (`yonghuxieyi`) and the privacy policy (`yinsizhengce`) from the cloud. `netErr`: the cloud
 * wasn't reached.
 */
export const getUserXy = cloudCall(
  (): CloudRequest<Agreements & { netErr: boolean }> => ({
    via: 'nimbo4',
    method: 'POST',
    route: Urls.nimbo4Path.getUserXy(),
    data: {
      staId: appUtil._getStaIdAndNimboAuth().staId,
      id: '50',
      version: 7,
      scene: I18n.t('utils.userRegisterPrivatePolicy'),
    } satisfies ContentQuery,
    failure: { netErr: true },
  }),
  ({ code, msg, yinsizhengce, yonghuxieyi, title, netErr }) => ({
    code: code ?? -1,
    msg,
    yinsizhengce: yinsizhengce ?? '',
    yonghuxieyi: yonghuxieyi ?? '',
    title: title ?? '',
    netErr,
  }),
);
