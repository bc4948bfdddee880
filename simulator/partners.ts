import { companyOf } from './companies';
import type { Account, Doc, World } from './world';

// Accounts of the partner programme: who manages a registered partner, and who belongs to him.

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

/** Master accounts of the beginning, by mail address. */
const masters: Record<string, Partial<PartnerRole>> = {
  'rina@example.com': { partnerType: 'VAD', documentId: 'P-2001' },
  'colleague@example.com': { partnerType: 'JP', documentId: 'P-2002' },
};

/** What somebody is in the programme. Whoever has never had to do with it has no role, master or type. */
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

/** Takes somebody into a master's accounts. */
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

/** What people have asked of masters, newest first. */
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
