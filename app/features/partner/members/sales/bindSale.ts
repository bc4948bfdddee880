import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { searchTextOf } from '#/core/text/searchTextOf';
import {
  bindVadSale,
  getSaleList,
  type PartnerRoleInfo,
  readRole,
  type VadSale,
  type VadSaleBinding,
} from '../../accounts/partnerCalls';
import { failsWith } from '../../failsWith';

/** Texts for refusals, by number. */
const reasons: Record<number, string> = {
  99999: 'Partner.serverError',
  10004: 'Partner.userError',
  10005: 'Partner.limitError',
  11016: 'Partner.tokenError',
  11030: 'Partner.hasBinSaleError',
};

export const readSales = async (): Promise<VadSale[]> => (await ensureSuccess(getSaleList())).data ?? [];

export const findSales = (sales: VadSale[], search: string): VadSale[] => {
  const searchText = searchTextOf(search.trim());
  return sales.filter(({ userId, userName }) =>
    [userName, userId].some((text) => searchTextOf(`${text ?? ''}`).includes(searchText)),
  );
};

/** Throws the error with the text that belongs to its number. */
const throwReason = (error: Error): never => {
  const reason = error instanceof Refused && reasons[error.code];
  throw reason ? new Refused(I18n.t(reason), error.code) : error;
};

/**
 * Stores in the cloud which sales person of the distributor is the partner's contact. After an error, reads whether
 * that is stored all the same, and throws only if it isn't.
 */
export const bindSale = (role: PartnerRoleInfo, { userId, userName }: VadSale): Promise<void> => {
  const binding: VadSaleBinding = {
    documentId: role.documentId,
    companyName: role.companyName,
    vadsale: userId,
    vadsaleName: userName,
    operatorId: role.userId ?? '',
    operatorName: role.userName ?? '',
  };
  return failsWith(
    'Workshop.useCouponError',
    makeChange(
      () => ensureSuccess(bindVadSale(binding)).catch(throwReason),
      async () => (await readRole()).vadSaleId === userId,
    ),
  );
};
