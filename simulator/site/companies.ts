/*
 * Forms five companies from accounts. The first two reuse the ids and names of the tenants passed
 * in, so those accounts must exist before the call, while the other three pass no id. The rest of
 * the staff get their accounts on the way, through a small helper.
 */
import { addCompany } from '../companies';
import type { Account, Tenant, World } from '../world';
import { addAccount } from './make';

type Owner = { account: Account; tenant: Tenant };

/** Adds companies of every type, with staff of every role. */
export const addCompanies = (world: World, installer: Owner, colleague: Owner) => {
  const addPerson = (name: string, account: string, phone: string) =>
    addAccount(world, { account, name, phone, team: name }).account;
  // JavaScript evaluates the staff list before the call, so the accounts of the three new people
  // are added before `addCompany` runs.
  addCompany(
    world,
    {
      id: installer.tenant.id,
      teamName: installer.tenant.name,
      teamType: 'Installer',
      companyPhone: '555-010-2000',
    },
    [
      [installer.account, 'Owner'],
      [addPerson('Priya Nair', 'manager@example.com', '19900000011'), 'Manager'],
      [addPerson('Tom Berg', 'employee@example.com', '19900000012'), 'Employee'],
      [addPerson('Lee', 'nameless@example.com', '19900000013'), 'Employee', 'unknown-13'],
    ],
  );
  addCompany(world, { id: colleague.tenant.id, teamName: colleague.tenant.name, teamType: 'Provider' }, [
    [colleague.account, 'Owner'],
    [addPerson('Chen Wei', 'chen.wei@example.com', '19900000021'), 'Manager'],
  ]);
  addCompany(world, { teamName: 'Field Engineering', teamType: 'CSE' }, [
    [addPerson('Lena Vogt', 'cse@example.com', '19900000033'), 'Owner'],
  ]);
  // The distributors have the same codes in `cloud/distributors.ts`.
  const countries = ['United States', 'Indonesia', 'Germany'];
  addCompany(world, { teamName: 'Meridian Distribution', teamType: 'Provider', companyCode: 'V1001', countries }, [
    [addPerson('Rina Hartono', 'rina@example.com', '19900000032'), 'Owner'],
  ]);
  // No staff list is passed here, unlike in the four calls above, and `countries` is the same
  // array object as in the previous call.
  addCompany(world, { teamName: 'Harbour Networks', teamType: 'Provider', companyCode: 'V1002', countries });
};
