import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import {
  type CloudRequest,
  type CloudResult,
  cloudCall,
  failText,
  type Reply,
  UPLOAD_TIMEOUT_MS,
} from '#/services/cloud/cloudCall';

// The partner programme: accounts and their roles, applications, sales people and coupons.

/** `code`: 0 for success, -1 if no answer came. `data` is an empty list if the reply has none. */
export type PartnerResult<T = unknown> = CloudResult<{ data: T; count: number }>;

export type PartnerRoleInfo = {
  /** A partner's master account, or one of its sub-accounts. */
  role?: 'partnerrole' | 'subaccountrole' | (string & {});
  userId?: string;
  userName?: string;
  companyName?: string;
  documentId?: string;
  /** "VAD", "JP", "RZ", "SUB", "YP", "TX", "ZL" or "ZC". */
  partnerType?: string;
  /** The mail address of a sub-account's master account. */
  masterAccount?: string;
  masterAccountName?: string;
  /** Whether one of the distributor's sales people looks after the partner. */
  isBindVadSale?: boolean;
  vadSaleId?: string;
  vadSaleName?: string;
};

export type SubBindApplication = {
  id: string | number;
  /** A mail address, like `subUserId`. */
  masterUserId: string;
  subUserId: string;
  subUserName: string;
  workPostCode: string;
  /** The applicant's reason. */
  subSuggestion: string;
  processStatus: 'pending' | 'refuse' | 'repealed' | 'agree' | (string & {});
  /** Why it was refused. */
  masterSuggestion: string;
};

/** `id`: the application that this answers. */
export type SubBindRequest = Pick<SubBindApplication, 'subUserId' | 'workPostCode'> & Partial<SubBindApplication>;

type SubAccount = { userId: string; userName: string };
export type WorkPost = { workPostCode: string; workPostName: string };
export type VadCompany = { companyCode: string; companyName: string };
export type VadSale = { userId: string; userName: string };

export type PartnerCoupon = {
  couponCode: string;
  amount: string | number;
  currencyUnit: string;
  /** 0 and 3: unused; 1: waits for the distributor; 2: used; 4: expired. */
  state: number;
  /** Milliseconds. */
  createTime: number;
  expiredTime: number;
  expire?: boolean;
};

/** Compares mail addresses, ignoring upper and lower case. */
export const isSameAccount = (account: string, otherAccount: string): boolean =>
  account.toLowerCase() === otherAccount.toLowerCase();

export const isOwnAccount = (account: string): boolean =>
  isSameAccount(account, store.getState().app.nimboAuth?.account ?? '');

/** Returns the user's mail address. Throws if he has signed out, so that nothing is sent. */
const ownEmail = (): string => {
  const account = store.getState().app.nimboAuth?.account;
  if (!account) throw new Error(I18n.t('cloudCommon.sessionNotValid'));
  return account;
};

type Data<T> = { data: T };

const notAnswered = (key: string) => ({ ...failText(key), data: [] as never, count: 0 });

/** What the partner services are told. `operatorId`, `operatorEmail`: the user. */
type PartnerFields = Partial<SubBindApplication & VadCompany & PartnerReview & VadSaleBinding> & {
  userId?: string;
  operatorEmail?: string;
  /** Of a sub-account. */
  businessEmail?: string;
  workPosts?: string;
  countryCode?: string;
  /** The country's name. */
  country?: string;
};

const partnerRow = <T>(
  route: string,
  data: PartnerFields,
  failure?: string,
  timeout = 8000,
): CloudRequest<Data<T>> => ({
  via: 'partner',
  method: 'POST',
  route,
  data,
  timeout,
  wait: timeout + 2000,
  failure: failure ? notAnswered(failure) : undefined,
});

const partnerRead = <T>(...row: Parameters<typeof partnerRow>): CloudRequest<Data<T>> => ({
  ...partnerRow<T>(...row),
  mayLack: ['data'],
});

const withData = <T>({ code, msg, data }: Reply<Data<T>>) => ({ code, msg, data: data ?? ([] as T) });

/** A reply of the service nimbo4, which has its own form. */
type Version4<T> = { status_code: number; status_msg: string; data: T };

const version4Row = <T>(route: string, data: PartnerFields, failure: string): CloudRequest<Version4<T>> => ({
  via: 'nimbo4AIIntl',
  method: 'POST',
  route,
  data,
  failure: notAnswered(failure),
});

const version4 = <T>({ status_code, status_msg, data }: Reply<Version4<T>>) => ({
  success: status_code === 0,
  code: status_code,
  msg: status_msg ?? '',
  data: data ?? ([] as T),
});

const { partnerIntlPath, nimbo4Path } = Urls;

/** The sub-accounts of a master account. */
export const getSubAccountList = cloudCall(
  (userId?: string) =>
    partnerRead<SubAccount[]>(
      partnerIntlPath.getSubAccountList,
      { userId: userId || ownEmail() },
      'Partner.getSubFailed',
    ),
  withData,
);

/** The applications to a master account, in any state. */
export const getSubAccountListByNimbo4 = cloudCall(
  (masterUserId?: string) =>
    version4Row<{ list: SubBindApplication[] }>(
      nimbo4Path.getSubAccountList,
      { masterUserId: masterUserId || ownEmail() },
      'Partner.getSubFailed',
    ),
  (reply) => ({ ...version4(reply), data: (reply.status_code === 0 && reply.data?.list) || [] }),
);

export const getPartnerUserRole = cloudCall(
  (userId?: string) =>
    partnerRead<PartnerRoleInfo>(partnerIntlPath.getUserRole, { userId: userId || ownEmail() }, 'Partner.bindFailed'),
  withData,
);

/** Reads the user's role in the partner programme. */
export const readRole = async (): Promise<PartnerRoleInfo> => (await ensureSuccess(getPartnerUserRole())).data ?? {};

export const getWorkpostList = cloudCall(
  () => partnerRead<WorkPost[]>(partnerIntlPath.getWorkpost, {}, 'Partner.bindFailed'),
  withData,
);

/** Sends an application to a master account. */
export const subRequestBindMaster = cloudCall((request: SubBindRequest, masterUserId: string) => {
  const { subUserId, workPostCode, subUserName, subSuggestion } = request;
  return version4Row<unknown>(
    nimbo4Path.insertSubProcess,
    { masterUserId, subUserId, workPostCode, subUserName, subSuggestion },
    'Partner.bindFailed',
  );
}, version4);

/** The applications of an account, newest first. */
export const getApplyStateBySub = cloudCall(
  (subUserId?: string) =>
    version4Row<{ count: number; list: SubBindApplication[] }>(
      nimbo4Path.getSubProcessBySub,
      { subUserId: subUserId || ownEmail() },
      'staffCompany.getTeamStaffFail',
    ),
  version4,
);

export const cancelApplyBySub = cloudCall(
  (subUserId?: string) =>
    version4Row<unknown>(nimbo4Path.cancelSubProcess, { subUserId: subUserId || ownEmail() }, 'Partner.cancelFailed'),
  version4,
);

/** Records a sub-account that has never applied. */
export const masterAddBindSub = cloudCall(
  ({ subUserId, subUserName, workPostCode }: SubBindRequest, masterUserId?: string) =>
    version4Row<unknown>(
      nimbo4Path.insertSub,
      { masterUserId: masterUserId || ownEmail(), subUserId, subUserName, workPostCode },
      'Partner.bindFailed',
    ),
  version4,
);

export const masterUpdateSubState = cloudCall(
  (id: SubBindApplication['id'] | undefined, processStatus: 'agree' | 'refuse', masterSuggestion: string) =>
    version4Row<unknown>(nimbo4Path.updateSubState, { id, processStatus, masterSuggestion }, 'Partner.bindFailed'),
  version4,
);

const bind = cloudCall(
  ({ subUserId, workPostCode }: SubBindRequest, operatorId?: string) =>
    partnerRow<unknown>(
      partnerIntlPath.bindSubAccount,
      { businessEmail: subUserId, workPosts: workPostCode, operatorId: operatorId || ownEmail() },
      'Partner.bindFailed',
      12000,
    ),
  withData,
);

/** "update" answers an application, "add" binds a sub-account that hasn't applied. */
type BindMode = 'update' | 'add';

/** The second half of binding: records it in the service that keeps the applications. */
export const recordBinding = (request: SubBindRequest, mode: BindMode = 'update', operatorId?: string) =>
  mode === 'update' ? masterUpdateSubState(request.id, 'agree', '') : masterAddBindSub(request, operatorId);

/** Binds a sub-account in the partner service, then records it in the service that keeps the applications. */
export const masterBindSub = async (
  request: SubBindRequest,
  mode: BindMode = 'update',
  operatorId?: string,
): Promise<PartnerResult> => {
  const bound = await bind(request, operatorId);
  if (!bound.success) return bound;
  const recorded = await recordBinding(request, mode, operatorId);
  return recorded.success ? bound : recorded;
};

// Partners and the distributors that look after them.

/** The user's application to become a partner. The caller defines its type. */
export const getPartnerStatus = cloudCall(
  <T>(operatorEmail: string) => partnerRead<T>(partnerIntlPath.getPartnerStatus, { operatorEmail }),
  withData,
) as <T>(operatorEmail: string) => Promise<PartnerResult<T>>;

/** The distributors of a country. */
export const getVadAll = cloudCall(
  (countryCode: string) => partnerRead<VadCompany[]>(partnerIntlPath.getVadAll, { countryCode }),
  withData,
);

/** A distributor's sales people in a country. `country`: its name. */
export const getVadList = cloudCall(
  ({ companyCode, companyName }: VadCompany, country: string) =>
    partnerRead<VadSale[]>(partnerIntlPath.getVadList, { companyCode, companyName, country: country.trim() }),
  withData,
);

/** A distributor's review of a partner, with his first order and his focus. */
export type PartnerReview = {
  documentId?: string;
  companyName?: string;
  orderAmount: string;
  poName: string;
  /** The picture of the order. */
  poContent: string;
  operatorId?: string;
  operatorName?: string;
  businessFocus: number;
  industryFocus: string;
  industryFocusOther: string;
};

/** Sends the review of a partner. It contains a picture, so it may take long and isn't logged. */
export const certifyPartner = cloudCall(
  (review: PartnerReview) => ({
    ...partnerRow<unknown>(partnerIntlPath.certifyPartner, review),
    wait: UPLOAD_TIMEOUT_MS,
    quiet: true,
  }),
  withData,
);

/** The sales people from whom the user's company can choose. */
export const getSaleList = cloudCall(
  () => partnerRead<VadSale[]>(partnerIntlPath.getSaleList, { userId: ownEmail() }),
  withData,
);

export type VadSaleBinding = {
  documentId?: string;
  companyName?: string;
  /** The sales person's mail address. */
  vadsale: string;
  vadsaleName: string;
  operatorId: string;
  operatorName: string;
};

export const bindVadSale = cloudCall(
  (binding: VadSaleBinding) => partnerRow<unknown>(partnerIntlPath.bindVadSale, binding),
  withData,
);

type CouponUse = { couponCode: string; userId: string; amount?: string | number };

const couponRow = <T>(method: 'GET' | 'POST', route: string, data?: CouponUse): CloudRequest<Data<T>> => ({
  via: 'proxyIntl',
  method,
  route,
  data,
  timeout: 8000,
});

export const getCouponList = cloudCall(
  (userId?: string) => ({
    ...couponRow<PartnerCoupon[]>('GET', nimbo4Path.getCouponList(userId || ownEmail())),
    mayLack: ['data'],
  }),
  withData,
);

/** Hands one of the user's coupons in; it then waits for the distributor. */
export const handInCoupon = cloudCall((couponCode: string) =>
  couponRow('POST', nimbo4Path.useCoupon, { userId: ownEmail(), couponCode }),
);

export const takeCouponBack = cloudCall((couponCode: string) =>
  couponRow('POST', nimbo4Path.cancelUseCoupon, { userId: ownEmail(), couponCode }),
);

/** Deducts a partner's coupon from his order. */
export const settleCoupon = cloudCall((couponCode: string, amount: string | number, userId: string) =>
  couponRow('POST', nimbo4Path.partnerUseCoupon, { couponCode, amount, userId }),
);
