/** The reads of where the user has checked in begin their keys with this. */
export const CHECK_INS = 'check-ins';
