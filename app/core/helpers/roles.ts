/** The kinds of company in the partner programme. */
export const Guerrilla = 'Guerrilla';
export const Provider = 'Provider';
export const Installer = 'Installer';
export const Sale = 'Sale';
export const CSE = 'CSE';

/** The roles of users in a company. */
export const Owner = 'Owner';
export const Manager = 'Manager';
export const Employee = 'Employee';
