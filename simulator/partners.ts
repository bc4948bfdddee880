import { companyOf } from './companies';
import type { Account, World } from './world';

// Accounts of the partner programme: masters, which manage a registered partner, and their sub-accounts.

type PartnerRole = {
  role: 'partnerrole' | 'subaccountrole' | '';
  userId: string;
  userName: string;
  companyName: string;
  documentId: string;
  partnerType: string;
  masterAccount: string;
  masterAccountName: string;
  isBindVadSale: boolean;
  vadSaleId: string;
  vadSaleName: string;
};

/** The first master accounts, by mail address. */
const masters: Record<string, Partial<PartnerRole>> = {
  'rina@example.com': { partnerType: 'VAD', documentId: 'P-2001' },
  'colleague@example.com': { partnerType: 'JP', documentId: 'P-2002' },
};

/**
 * Returns an account's role in the partner programme: a master, who manages a partner, or a sub-account. The fields are
 * empty if the account takes no part.
 */
export const roleOf = (world: World, account: Account): PartnerRole => {
  const master = masters[account.account];
  account.documents.partnerRole ??= {
    role: master ? 'partnerrole' : '',
    userId: account.account,
    userName: account.name,
    companyName: companyOf(world, account)?.teamName ?? '',
    documentId: '',
    partnerType: '',
    masterAccount: '',
    masterAccountName: '',
    isBindVadSale: false,
    vadSaleId: '',
    vadSaleName: '',
    ...master,
  };
  return account.documents.partnerRole;
};

/** Makes `sub` a sub-account of `master`. If it has managed a partner itself, it no longer does. */
export const bindTo = (world: World, master: Account, sub: Account) => {
  const { companyName, partnerType } = roleOf(world, master);
  Object.assign(roleOf(world, sub), {
    role: 'subaccountrole',
    companyName,
    partnerType,
    masterAccount: master.account,
    masterAccountName: master.name,
    documentId: '',
    isBindVadSale: false,
    vadSaleId: '',
    vadSaleName: '',
  } satisfies Partial<PartnerRole>);
};

type PartnerApplication = {
  id: number;
  masterUserId?: string;
  subUserId?: string;
  subUserName: string;
  workPostCode: string;
  /** What the applicant writes, and the answer. */
  subSuggestion: string;
  masterSuggestion: string;
  processStatus: string;
};

/**
 * Returns the applications of accounts that want to be the sub-account of a partner, newest first. A new world has two.
 */
export const applicationsOf = (world: World): PartnerApplication[] => {
  world.documents.partnerApplications ??= [
    {
      id: world.nextId(),
      masterUserId: 'colleague@example.com',
      subUserId: 'manager@example.com',
      subUserName: 'Priya Nair',
      workPostCode: 'Business',
      subSuggestion: 'I look after your customers in the north.',
      masterSuggestion: '',
      processStatus: 'pending',
    },
    {
      id: world.nextId(),
      masterUserId: 'colleague@example.com',
      subUserId: 'employee@example.com',
      subUserName: 'Tom Berg',
      workPostCode: 'Technical',
      subSuggestion: 'Access to the training events.',
      masterSuggestion: 'Please ask your manager first.',
      processStatus: 'refuse',
    },
  ] satisfies PartnerApplication[];
  return world.documents.partnerApplications;
};
