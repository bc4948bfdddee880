import { folded } from '#/core/text/folded';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { demandData } from '#/services/cloud/cloudCall';
import { bindVadSale, getSaleList, type PartnerRoleInfo, readRole, type VadSale } from '../../accounts/partnerCalls';

/** Why the partner service refuses. */
const reasons: Record<number, string> = {
  99999: 'Partner.serverError',
  10004: 'Partner.userError',
  10005: 'Partner.limitError',
  11016: 'Partner.tokenError',
  11030: 'Partner.hasBinSaleError',
};

/** The distributor's people; nobody asks for them once one is bound. */
export const readSales = async (): Promise<VadSale[]> => (await demandData(getSaleList())) ?? [];

export const findSales = (sales: VadSale[], search: string): VadSale[] => {
  const wanted = folded(search.trim());
  return sales.filter(({ userId, userName }) =>
    [userName, userId].some((text) => folded(`${text ?? ''}`).includes(wanted)),
  );
};

/** Names the person at the distributor's who looks after the partner from now on. */
export const bindSale = async (role: PartnerRoleInfo, { userId, userName }: VadSale): Promise<void> => {
  const { success, code, msg } = await bindVadSale({
    documentId: role.documentId,
    companyName: role.companyName,
    vadsale: userId,
    vadsaleName: userName,
    operatorId: role.userId ?? '',
    operatorName: role.userName ?? '',
  });
  if (success) return;
  // Without an answer it may be done all the same.
  if (code === undefined && (await readRole().catch(() => undefined))?.vadSaleId === userId) return;
  const reason = code === undefined ? undefined : reasons[code];
  throw new Error(sentences(I18n.t('Workshop.useCouponError'), reason ? I18n.t(reason) : msg));
};
