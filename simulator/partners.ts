import { companyOf } from './companies';
import type { Account, Doc, World } from './world';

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

/** Returns an account's role in the programme. Its fields are empty if the account takes no part. */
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

/** Makes `sub` a sub-account of `master`. */
export const bindTo = (world: World, master: Account, sub: Account) => {
  const { companyName, partnerType } = roleOf(world, master);
  Object.assign(roleOf(world, sub), {
    role: 'subaccountrole',
    companyName,
    partnerType,
    masterAccount: master.account,
    masterAccountName: master.name,
  });
};

/** Returns the applications to become a sub-account, newest first. */
export const applicationsOf = (world: World): Doc[] => {
  world.documents.partnerApplications ??= [
    ['manager@example.com', 'Priya Nair', 'Business', 'I look after your customers in the north.', 'pending', ''],
    [
      'employee@example.com',
      'Tom Berg',
      'Technical',
      'Access to the training events.',
      'refuse',
      'Please ask your manager first.',
    ],
  ].map(([subUserId, subUserName, workPostCode, subSuggestion, processStatus, masterSuggestion]) => ({
    id: world.nextId(),
    masterUserId: 'colleague@example.com',
    subUserId,
    subUserName,
    workPostCode,
    subSuggestion,
    processStatus,
    masterSuggestion,
  }));
  return world.documents.partnerApplications;
};
